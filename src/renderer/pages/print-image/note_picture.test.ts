import { expect, onTestFinished, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { drawNote, showNote, TooLongError } from './note_picture.ts'

const DOT = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

async function show(html: string, loadsWebPictures = false): Promise<HTMLElement & { missing?: number }> {
  fakeBridge.files.set('/page.html', html)
  const element = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => element.remove())
  const target = { noteId: 'n', filepath: '/n.png', htmlPath: '/page.html', loadsWebPictures }
  const missing = await showNote({ ...target, extraCss: '--p-indent: 2em' }, element)
  return Object.assign(element, { missing })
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

test('pictures from the web are asked for only where the reader lets them load, and are missing elsewhere', async () => {
  const asked: string[] = []
  fakeBridge.answer('fetch_picture', (address) => {
    asked.push(address)
    return DOT
  })
  const html = `<img src="${DOT}"><img src="https://pictures.invalid/a.png">`
  const blocked = await show(html)
  expect([blocked.missing, blocked.querySelectorAll('img').length, asked]).toEqual([1, 1, []])
  expect((await show(html, true)).missing).toBe(0)
  expect(asked).toEqual(['https://pictures.invalid/a.png'])
})

test('a long note gets fewer pixels, and none that nobody could read', async () => {
  const element = await show('<p>桥</p>')
  element.style.cssText = 'position: absolute; left: 0; top: 0; width: 30px; height: 4500px'
  const asked: unknown[] = []
  fakeBridge.answer('capture-page', (part, scale, path) => {
    asked.push([part.height, scale, path])
    return true
  })
  await drawNote(element, '/a.png')
  element.style.height = '32767px'
  await drawNote(element, '/b.png')
  element.style.height = '32768px'
  await expect(drawNote(element, '/c.png')).rejects.toThrow(TooLongError)
  expect(asked).toEqual([
    [4500, 2, '/a.png'],
    [32_767, 1, '/b.png'],
  ])
})
