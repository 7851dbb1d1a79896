const loadedImages = new Map<string, HTMLImageElement>();

/** A drawing context on a new canvas whose pixels are cheap to read back. */
export function newCanvas(width: number, height: number): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(height));
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('canvas_unavailable');
  return context;
}

/** Nothing when the picture cannot be loaded; only a picture that did load is remembered. */
export async function loadForCanvas(address: string): Promise<HTMLImageElement | undefined> {
  if (!address || loadedImages.has(address)) return loadedImages.get(address);

  const image = new Image();
  // Without this a picture from another host would make the canvas unreadable.
  if (!address.startsWith('data:')) image.crossOrigin = 'anonymous';
  image.src = address;
  try {
    await image.decode();
  } catch {
    return undefined;
  }
  loadedImages.set(address, image);
  return image;
}
