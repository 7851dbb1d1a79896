import { blobToBase64 } from '#core/files/base64.ts';

/** The logo as a data address, since the capture cannot fetch. Empty when it cannot be had: the PDF then goes without. */
export async function posPdfLogoData(url: string | undefined): Promise<string> {
  if (!url || /^data:image\/(png|jpeg|webp|gif);base64,/.test(url)) return url ?? '';
  try {
    const response = await fetch(url, { credentials: 'same-origin' });
    if (!response.ok) throw new Error(`logo_http_${response.status}`);
    const picture = await response.blob();
    if (!picture.type.startsWith('image/')) throw new Error('logo_not_image');
    return `data:${picture.type};base64,${await blobToBase64(picture)}`;
  } catch (error) {
    console.warn('[POS PDF] Company logo could not be embedded:', error);
    return '';
  }
}
