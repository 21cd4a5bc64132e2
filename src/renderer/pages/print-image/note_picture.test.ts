import { expect, onTestFinished, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { drawNote, showNote, TooLongError } from './note_picture.ts'

const DOT = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

async function show(html: string): Promise<HTMLElement> {
  fakeBridge.files.set('/page.html', html)
  const element = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => element.remove())
  const target = { noteId: 'n', filepath: '/n.png', htmlPath: '/page.html' }
  await showNote({ ...target, extraCss: '--p-indent: 2em' }, element)
  return element
}

test('nothing in a note runs in the page that may write files; its styles and pictures stay', async () => {
  const attack = `<script>window.ran = 1</script><img src="x:" onerror="window.ran = 1"><iframe src="file:///etc/hosts"></iframe>`
  const element = await show(
    `<style>.a { color: red }</style><p class="a">桥</p><img src=" "><img src="${DOT}">${attack}`,
  )
  expect(Reflect.get(window, 'ran')).toBeUndefined()
  expect(element.querySelectorAll('script, iframe')).toHaveLength(0)
  expect([...element.querySelectorAll('img')].map(({ src }) => src)).toEqual([DOT])
  expect(getComputedStyle(element.querySelector('.a') as Element).color).toBe('rgb(255, 0, 0)')
  expect(element.style.getPropertyValue('--p-indent')).toBe('2em')
})

test('a long note is drawn in strips that lie below each other', async () => {
  const element = await show('<div style="width: 30px; height: 4500px"></div>')
  element.style.cssText = 'position: absolute; left: 0; top: 0; width: 30px; height: 4500px'
  const strips: number[] = []
  fakeBridge.answer('capture-page', async ({ y, width, height }, scale) => {
    strips.push(y, height)
    const canvas = new OffscreenCanvas(width * scale, height * scale)
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
    context.fillStyle = ['red', 'lime', 'blue'][strips.length / 2 - 1] ?? ''
    context.fillRect(0, 0, canvas.width, canvas.height)
    return btoa(String.fromCharCode(...new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())))
  })
  const picture = new Image()
  picture.src = await drawNote(element)
  await picture.decode()
  expect(strips).toEqual([0, 2000, 2000, 2000, 4000, 500])
  expect([picture.naturalWidth, picture.naturalHeight]).toEqual([60, 9000])
  const context = new OffscreenCanvas(60, 9000).getContext('2d') as OffscreenCanvasRenderingContext2D
  context.drawImage(picture, 0, 0)
  const colours = [3999, 4001, 8001].map((y) => context.getImageData(30, y, 1, 1).data.slice(0, 3).join())
  expect(colours).toEqual(['255,0,0', '0,255,0', '0,0,255'])
  element.style.height = '32768px'
  await expect(drawNote(element)).rejects.toThrow(TooLongError)
})
