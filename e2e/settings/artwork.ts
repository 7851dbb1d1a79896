import type { Page } from '@playwright/test';
import { fileOf } from '#e2e/harness/fields.ts';

/** A green square on a transparent ground, as a logo, a seal or a signature. */
export async function artwork(page: Page, name: string) {
  const dataUrl = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 120, height: 120 });
    Object.assign(canvas.getContext('2d') ?? {}, { fillStyle: '#008040' });
    canvas.getContext('2d')?.fillRect(35, 35, 50, 50);
    return canvas.toDataURL();
  });
  return fileOf(name, Buffer.from(dataUrl.replace(/^.*,/, ''), 'base64'), 'image/png');
}
