// node check.mjs FOLDER [PICTURES]: loads the browser's game from FOLDER in Chromium without a display, plays a round by keys and
// one by touch, types a name, measures and saves pictures. It needs Debian's chromium and npm's playwright-core.
import {createServer} from 'node:http';
import {createReadStream, existsSync, statSync, writeFileSync} from 'node:fs';
import {chromium} from 'playwright-core';

const [folder, pictures = '.'] = process.argv.slice(2);
const kinds = {html: 'text/html', js: 'text/javascript', wasm: 'application/wasm', svg: 'image/svg+xml'};
const server = createServer((request, answer) => {
    const path = folder + decodeURI(new URL(request.url, 'http://x').pathname).replace(/\/$/, '/index.html');
    if (!existsSync(path)) return answer.writeHead(404).end();
    answer.writeHead(200, {'Content-Type': kinds[path.split('.').pop()] || 'application/octet-stream', 'Content-Length': statSync(path).size});
    createReadStream(path).pipe(answer);
});
await new Promise(done => server.listen(0, '127.0.0.1', done));
const browser = await chromium.launch({executablePath: '/usr/bin/chromium', args: ['--no-sandbox', '--use-gl=angle', '--use-angle=swiftshader', '--enable-unsafe-swiftshader']});
const faults = [];

const watch = () => {                              // in the page: how long the game works on each frame, how loud it is, and whether it vibrates
    navigator.vibrate = () => window.vibrated = true;
    const make = AudioContext.prototype.createScriptProcessor;
    window.loudest = 0;
    AudioContext.prototype.createScriptProcessor = function (...values) {
        const node = make.apply(this, values), connect = node.connect;
        node.connect = function (...to) {
            const fill = node.onaudioprocess;
            node.onaudioprocess = event => {
                fill.call(node, event);
                for (const value of event.outputBuffer.getChannelData(0)) window.loudest = Math.max(window.loudest, Math.abs(value));
            };
            return connect.apply(node, to);
        };
        return node;
    };
    const ask = window.requestAnimationFrame.bind(window);
    window.frames_ms = [];
    window.requestAnimationFrame = call => ask(time => {
        const start = performance.now();
        call(time);
        window.frames_ms.push([start, performance.now() - start]);
    });
};

// Waits for the game, which then asks for the files that its first screens do without.
const shown = page => page.waitForRequest(/later/, {timeout: 120000});

// A link to a challenge starts its round at once, whatever the front page looks like.
async function visit(name, device, play, link = '?ch=sp.abc.100.0') {
    const context = await browser.newContext(device), page = await context.newPage();
    page.on('console', message => {
        console.log(`  ${message.type()}: ${message.text()}`);
        if (message.type() === 'error' || message.text().startsWith('warning: ')) faults.push(message.text());
    });
    page.on('pageerror', error => faults.push(error.stack));
    await page.addInitScript(watch);
    await page.routeWebSocket(/./, () => {});      // a server that says nothing
    const devtools = await context.newCDPSession(page);   // page.evaluate() and page.screenshot() count as presses, which let a page make sounds
    const measure = async what => {
        const {result} = await devtools.send('Runtime.evaluate', {expression: 'window.frames_ms.splice(0)', returnByValue: true});
        const all = result.value.slice(1);
        const sorted = all.map(([, ms]) => ms).sort((a, b) => a - b), part = k => (sorted[Math.floor(sorted.length * k)] ?? 0).toFixed(1);
        const rate = all.length > 1 ? 1000 * (all.length - 1) / (all.at(-1)[0] - all[0][0]) : 0;
        console.log(`${name}, ${what}: ${rate.toFixed(0)} frames/s; ms a frame: median ${part(0.5)}, 95 % ${part(0.95)}, longest ${sorted.slice(-3).map(ms => ms.toFixed(0))}`);
        const {data} = await devtools.send('Page.captureScreenshot');
        writeFileSync(`${pictures}/${name}_${what}.png`, data, 'base64');
    };

    const began = Date.now();
    await page.goto(`http://127.0.0.1:${server.address().port}/${link}`, {waitUntil: 'commit'});
    await shown(page);
    console.log(`${name}: the game shows after ${((Date.now() - began) / 1000).toFixed(1)} s`);
    await page.waitForTimeout(1500);
    await measure('start');
    await play(page, measure);
    const loudest = await page.evaluate(() => window.loudest);
    if (loudest < 0.01) faults.push(`${name}: there is no sound`);
    await context.close();
}

await visit('keys', {viewport: {width: 1280, height: 860}}, async (page, measure) => {
    await page.keyboard.press('Enter');            // closes what explains the keys
    await page.waitForTimeout(1500);
    for (let piece = 0; piece < 12; ++piece) {
        const way = piece % 4 < 2 ? 'ArrowLeft' : 'ArrowRight';
        for (let step = 0; step < 1 + piece % 4; ++step) await page.keyboard.press(way, {delay: 20});
        await page.keyboard.press('ArrowUp', {delay: 20});
        await page.keyboard.press('Space', {delay: 20});
        await page.waitForTimeout(400);
    }
    await measure('playing');
    for (let i = 0; i < 30; ++i) {                 // to the top: the round ends
        await page.keyboard.press('Space', {delay: 20});
        await page.waitForTimeout(150);
    }
    await page.waitForTimeout(1000);
    await measure('end');
});

const phone = {viewport: {width: 412, height: 915}, deviceScaleFactor: 2, isMobile: true, hasTouch: true, userAgent: 'Mozilla/5.0 (Linux; Android 14) Chrome'};
await visit('touch', phone, async (page, measure) => {
    const screen = await page.context().newCDPSession(page);
    const touch = (type, ...touchPoints) => screen.send('Input.dispatchTouchEvent', {type, touchPoints});
    const swipe = async (from, to) => {
        await touch('touchStart', from);
        for (let part = 1; part <= 5; ++part) {
            await touch('touchMove', {x: from.x + (to.x - from.x) * part / 5, y: from.y + (to.y - from.y) * part / 5});
            await page.waitForTimeout(16);
        }
        await touch('touchEnd');
    };
    const middle = {x: 206, y: 400};
    await page.touchscreen.tap(287, 627);          // PLAY closes what explains the gestures
    await page.waitForTimeout(1500);
    for (let piece = 0; piece < 8; ++piece) {
        await swipe(middle, middle);               // a tap
        await swipe(middle, {x: piece % 2 ? 330 : 80, y: 400});
        await swipe(middle, {x: 206, y: 700});
        await page.waitForTimeout(400);
    }
    await measure('playing');
    if (!await page.evaluate(() => window.vibrated)) faults.push('touch: the phone does not vibrate');
    const round = page.url();
    for (let presses = 0; presses < 2; ++presses) {   // of a phone's Back: a finger from the screen's edge
        await page.goBack({timeout: 1000}).catch(() => {});
        await page.waitForTimeout(500);
    }
    if (page.url() !== round) faults.push('touch: Back leads out of the page in a round');
});

// Phones' keyboards and input methods write a name into a field of the page, which hands the text on to the game.
await visit('typing', phone, async (page, measure) => {
    const screen = await page.context().newCDPSession(page);
    await page.keyboard.press('Escape');           // past the guide
    await page.waitForTimeout(1500);
    await page.touchscreen.tap(200, 400);          // QUICK MATCH asks for a name first
    await page.waitForTimeout(1500);
    await screen.send('Input.imeSetComposition', {selectionStart: 2, selectionEnd: 2, text: 'An'});
    await screen.send('Input.insertText', {text: 'Änni'});
    await page.keyboard.press('Backspace');
    await page.waitForTimeout(500);
    await measure('name');
    await page.keyboard.press('Enter');
    const saved = () => FS.readFile('/player/zelvarin.cfg', {encoding: 'utf8'}).includes('"Änn"');
    await page.waitForFunction(saved, null, {timeout: 20000, polling: 10}).catch(() => faults.push('typing: the name is not saved'));
    await page.reload({waitUntil: 'commit'});      // sooner than the browser stores files
    await shown(page);
    if (!await page.evaluate(saved)) faults.push('typing: the name is lost with the page');
    await page.touchscreen.tap(200, 100);          // browsers let no page make a sound before a touch
    await page.waitForTimeout(1500);
}, '?server=127.0.0.1:4000');

await browser.close();
server.close();
for (const fault of faults) console.log(`fault: ${fault}`);
process.exit(faults.length ? 1 : 0);
