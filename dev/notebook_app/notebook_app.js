/**
 * Stands in for the app on the notebook, which shows the mind map for e-ink and calls nothing but its `JSHook`.
 *
 *   npx vite, then open /dev/notebook_app/index.html
 */
import { createEngine } from '../../src/renderer/mind/create_engine.ts'
import '../../src/renderer/shared/theme/tokens.css'

const [log, pad, recognised, submit] = ['pre', 'canvas', 'input', 'button'].map((name) => document.querySelector(name))
let tree

window.Quillet_MindMap = {
  updateData: () => window.JSHook.getData(0),
  onGetData(_isFinish, json, _title, abstract) {
    tree = JSON.parse(json)
    log.prepend(`${abstract}\n`)
  },
}
createEngine({ el: document.querySelector('#mind_container'), deviceType: 'eink' })
window.JSHook.setDataEink('')

const ink = Object.assign(pad.getContext('2d'), { lineWidth: 3, lineCap: 'round', lineJoin: 'round' })
pad.addEventListener('pointerdown', () => ink.beginPath())
pad.addEventListener('pointermove', ({ buttons, offsetX, offsetY }) => {
  if (!buttons) return
  ink.lineTo(offsetX, offsetY)
  ink.stroke()
})

const selectedIn = (node) => (node.data.isActive ? node : node.children?.map(selectedIn).find(Boolean))

submit.addEventListener('click', () => {
  window.JSHook.getData(0)
  const result = { uid: selectedIn(tree)?.data.uid, showType: 0, bmpBase64: pad.toDataURL(), text: recognised.value }
  window.JSHook.submitJsonEink(encodeURIComponent(JSON.stringify(result)))
  ink.clearRect(0, 0, pad.width, pad.height)
})
