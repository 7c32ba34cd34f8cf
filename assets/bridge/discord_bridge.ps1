# Carries the player's activity from the game to the Discord client on this computer, and ends quietly when either
# of them is gone. The game's token comes on standard input.
param([int]$Port, [string]$Application)
$ErrorActionPreference = 'Stop'

function Find-Client {
    foreach ($number in 0..9) {
        $pipe = New-Object IO.Pipes.NamedPipeClientStream '.', "discord-ipc-$number", ([IO.Pipes.PipeDirection]::InOut)
        try { $pipe.Connect(500); return $pipe } catch { $pipe.Dispose() }
    }
}

function Read-Bytes($Pipe, [int]$Count) {
    $bytes = New-Object byte[] $Count
    for ($have = 0; $have -lt $Count; $have += $got) {
        $got = $Pipe.Read($bytes, $have, $Count - $have)
        if ($got -le 0) { throw 'the client has gone' }
    }
    return , $bytes
}

function Ask-Client($Pipe, [uint32]$Operation, [string]$Json) {
    $payload = [Text.Encoding]::UTF8.GetBytes($Json)
    [byte[]]$frame = [BitConverter]::GetBytes($Operation) + [BitConverter]::GetBytes([uint32]$payload.Length) + $payload
    $Pipe.Write($frame, 0, $frame.Length)
    $Pipe.Flush()
    [void](Read-Bytes $Pipe ([BitConverter]::ToUInt32((Read-Bytes $Pipe 8), 4)))
}

try {
    $game = New-Object Net.Sockets.TcpClient '127.0.0.1', $Port
    $stream = $game.GetStream()
    $token = [Text.Encoding]::ASCII.GetBytes([Console]::In.ReadLine().Trim() + "`n")
    $stream.Write($token, 0, $token.Length)
    $client = Find-Client
    if ($client) {
        Ask-Client $client 0 ('{"v":1,"client_id":"' + $Application + '"}')
        $lines = New-Object IO.StreamReader $stream, ([Text.Encoding]::UTF8)
        while ($null -ne ($line = $lines.ReadLine())) {
            if ($line.Trim()) {
                Ask-Client $client 1 ('{"cmd":"SET_ACTIVITY","nonce":"' + [guid]::NewGuid() + '","args":{"pid":' + $PID + ',"activity":' + $line + '}}')
            }
        }
    }
} catch { } finally {
    if ($client) { $client.Dispose() }
    if ($game) { $game.Close() }
}
