import type { ClipboardKind, ClipboardStore } from './clipboard.ts'
import { runPowerShell } from './interpreters.ts'
import { filesOf, uriList } from './uri_list.ts'

const READ: Record<ClipboardKind, string> = {
  text: `$bytes = $utf8.GetBytes([Windows.Forms.Clipboard]::GetText())`,
  // programs that know transparency offer PNG beside the bitmap
  image: `
$stream = New-Object IO.MemoryStream
$png = [Windows.Forms.Clipboard]::GetData('PNG')
if ($png -is [IO.Stream]) { $png.CopyTo($stream) }
elseif ([Windows.Forms.Clipboard]::ContainsImage()) {
  [Windows.Forms.Clipboard]::GetImage().Save($stream, [Drawing.Imaging.ImageFormat]::Png)
}
$bytes = $stream.ToArray()`,
  files: `$bytes = $utf8.GetBytes(@([Windows.Forms.Clipboard]::GetFileDropList()) -join [char]10)`,
}

const FILL: Record<ClipboardKind, string> = {
  text: `$data.SetData('UnicodeText', $true, [IO.File]::ReadAllText($env:STRIVO_INPUT))`,
  image: `
$data.SetImage([Drawing.Image]::FromFile($env:STRIVO_INPUT))
$data.SetData('PNG', $false, [IO.MemoryStream]::new([IO.File]::ReadAllBytes($env:STRIVO_INPUT)))`,
  files: `
$files = New-Object Collections.Specialized.StringCollection
$files.AddRange([IO.File]::ReadAllLines($env:STRIVO_INPUT))
$data.SetFileDropList($files)`,
}

/** The copy outlives the script, and another program that holds the clipboard gets a second to let go of it. */
const writeScript = (kind: ClipboardKind) => `
$data = New-Object Windows.Forms.DataObject
${FILL[kind]}
[Windows.Forms.Clipboard]::SetDataObject($data, $true, 10, 100)
$bytes = New-Object byte[] 0`

/** The clipboard of Windows. */
export class WindowsStore implements ClipboardStore {
  async read(kind: ClipboardKind): Promise<Buffer> {
    const output = await runPowerShell(READ[kind])
    return kind === 'files' ? Buffer.from(uriList(output.toString().split('\n').filter(Boolean))) : output
  }

  async write(kind: ClipboardKind, data: string | Uint8Array): Promise<void> {
    await runPowerShell(writeScript(kind), kind === 'files' ? filesOf(String(data)).join('\n') : data)
  }
}
