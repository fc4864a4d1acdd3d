// Makes a photo small enough for a plant's line and a phone's memory. Runs in a worker, so that the screen stays alive.
const LONGEST = 1920
const SENT_AS_THEY_ARE = ['image/jpeg', 'image/png', 'image/gif', 'image/bmp', 'image/webp']

/** The picture upright, at most 1920 px long; the same file when it needs no change. */
export async function scalePicture(file: Blob): Promise<Blob> {
  const picture = await createImageBitmap(file)
  const scale = Math.min(1, LONGEST / Math.max(picture.width, picture.height))
  if (scale === 1 && SENT_AS_THEY_ARE.includes(file.type)) return file
  const width = Math.round(picture.width * scale)
  const height = Math.round(picture.height * scale)
  const canvas = typeof OffscreenCanvas === 'undefined'
    ? Object.assign(document.createElement('canvas'), { width, height })
    : new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d') as CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, width, height)
  picture.close()
  if ('convertToBlob' in canvas) return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 })
  return new Promise((resolve, reject) => {
    canvas.toBlob(blob => blob ? resolve(blob) : reject(new Error('the picture can\'t be drawn')), 'image/jpeg', 0.85)
  })
}
