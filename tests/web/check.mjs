// node check.mjs FOLDER [PICTURES]: loads the browser's game from FOLDER in Chromium without a display, and plays.
// It needs Debian's chromium and npm's playwright-core.
import {createServer} from 'node:http';
import {createReadStream, existsSync, statSync} from 'node:fs';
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
const page = await browser.newPage({viewport: {width: 1280, height: 860}});
const faults = [];
page.on('console', message => {
    console.log(`  ${message.type()}: ${message.text()}`);
    if (message.type() === 'error' || message.text().startsWith('warning: ')) faults.push(message.text());
});
page.on('pageerror', error => faults.push(error.stack));
await page.addInitScript(() => {                   // how long the game works on each frame, and how loud it is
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
});
const measure = async what => {
    const all = (await page.evaluate(() => window.frames_ms.splice(0))).slice(1);
    const sorted = all.map(([, ms]) => ms).sort((a, b) => a - b), part = k => (sorted[Math.floor(sorted.length * k)] ?? 0).toFixed(1);
    const rate = all.length > 1 ? 1000 * (all.length - 1) / (all.at(-1)[0] - all[0][0]) : 0;
    console.log(`${what}: ${rate.toFixed(0)} frames/s; ms a frame: median ${part(0.5)}, 95 % ${part(0.95)}, longest ${(sorted.at(-1) ?? 0).toFixed(1)}`);
};

const began = Date.now(), passed = () => `${((Date.now() - began) / 1000).toFixed(1)} s`;
await page.goto(`http://127.0.0.1:${server.address().port}/`, {waitUntil: 'commit'});
await page.waitForSelector('#bar');
await page.waitForFunction(() => !document.getElementById('loading'), null, {timeout: 120000});
console.log(`loaded after ${passed()}`);
await page.waitForFunction(() => window.frames_ms.length > 2, null, {timeout: 60000});
console.log(`first picture after ${passed()}`);
await page.waitForTimeout(1500);
await page.screenshot({path: `${pictures}/start.png`});
await measure('start');

await page.keyboard.press('Enter');                // closes the card of keys
await page.waitForTimeout(1500);
for (let piece = 0; piece < 12; ++piece) {
    const way = piece % 4 < 2 ? 'ArrowLeft' : 'ArrowRight';
    for (let step = 0; step < 1 + piece % 4; ++step) await page.keyboard.press(way, {delay: 20});
    await page.keyboard.press('ArrowUp', {delay: 20});
    await page.keyboard.press('Space', {delay: 20});
    await page.waitForTimeout(400);
    if (piece === 6) await page.screenshot({path: `${pictures}/play.png`});
}
await measure('playing');
for (let i = 0; i < 40; ++i) {                     // to the top: the round ends
    await page.keyboard.press('Space', {delay: 20});
    await page.waitForTimeout(150);
}
await page.waitForTimeout(1000);
await page.screenshot({path: `${pictures}/end.png`});
await measure('end');
console.log(`loudest sound: ${(await page.evaluate(() => window.loudest)).toFixed(2)}`);
if (await page.evaluate(() => window.loudest) < 0.01) faults.push('There is no sound');
await browser.close();
server.close();
for (const fault of faults) console.log(`fault: ${fault}`);
process.exit(faults.length ? 1 : 0);
