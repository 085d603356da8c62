// Pictures and videos as files: made smaller, measured, and their first frame.

export interface Picture {
  file: Blob;
  width: number;
  height: number;
}

/** A picture may be larger than this only in one direction. */
const WIDTH = 1920;
const HEIGHT = 1080;
const QUALITY = 0.75;
const PATIENCE = 5000;

/** Upright, without what the camera wrote about place and time. Throws when it is no picture. */
export async function compressPicture(file: Blob): Promise<Picture> {
  const bitmap = await createImageBitmap(file, { imageOrientation: 'from-image' });
  const shrink = Math.max(1, Math.min(bitmap.width / WIDTH, bitmap.height / HEIGHT));
  const picture = await draw(bitmap, bitmap.width / shrink, bitmap.height / shrink);
  bitmap.close();
  return picture;
}

/** Null for a video that this browser can't show. */
export async function firstFrame(video: Blob): Promise<Picture | null> {
  const element = document.createElement('video');
  const address = URL.createObjectURL(video);
  element.muted = true;
  element.playsInline = true;
  element.preload = 'auto';
  try {
    element.src = address;
    // Some browsers show nothing before they were told to seek.
    element.currentTime = 0.01;
    await happens(element, 'seeked');
    return await draw(element, element.videoWidth, element.videoHeight);
  } catch {
    return null;
  } finally {
    element.removeAttribute('src');
    element.load();
    URL.revokeObjectURL(address);
  }
}

function happens(target: HTMLElement, event: string): Promise<void> {
  return new Promise((resolve, reject) => {
    target.addEventListener(event, () => resolve(), { once: true });
    target.addEventListener('error', () => reject(new Error('unreadable')), { once: true });
    setTimeout(() => reject(new Error('nothing to see')), PATIENCE);
  });
}

async function draw(source: CanvasImageSource, width: number, height: number): Promise<Picture> {
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width);
  canvas.height = Math.round(height);
  const pen = canvas.getContext('2d');
  if (!pen || canvas.width === 0) throw new Error('no picture');
  // JPEG has no transparency.
  pen.fillStyle = 'white';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  pen.drawImage(source, 0, 0, canvas.width, canvas.height);
  const file = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', QUALITY));
  if (!file) throw new Error('no picture');
  return { file, width: canvas.width, height: canvas.height };
}
