// The full-screen picture view, loaded when the first picture is opened.
import 'vant/es/image-preview/style'

export { showImagePreview } from 'vant'
