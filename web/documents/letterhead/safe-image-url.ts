const RASTER_DATA_ADDRESS = /^data:image\/(?:png|jpe?g|webp|gif);base64,[a-z\d+/=]+$/i;
const BREAKS_OUT_OF_CSS = /[\s"'()<>\\]/;

/** The address of a logo, seal or signature, or an empty text when it is not plainly a picture's. */
export function safeImageUrl(address: unknown, origin: string = location.origin): string {
  if (typeof address !== 'string' || !address) return '';
  if (RASTER_DATA_ADDRESS.test(address)) return address;
  if (BREAKS_OUT_OF_CSS.test(address)) return '';

  const url = URL.parse(address, origin);
  if (!url) return '';
  // The desktop shell serves the pages, and passes uploads on, under a scheme of its own.
  return /^https?:$/.test(url.protocol) || url.href.startsWith(`${origin}/`) ? url.href : '';
}
