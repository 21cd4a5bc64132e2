/*
 * Sets the picture viewer's defaults on import: dragging and zooming, but no bars.
 */
import VueViewer from 'v-viewer'
import 'viewerjs/dist/viewer.css'

VueViewer.setDefaults({
  navbar: false,
  toolbar: false,
  title: false,
  movable: true,
  zoomable: true,
  transition: false,
  keyboard: false,
  backdrop: false,
})

export { VueViewer }
