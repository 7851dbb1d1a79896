import type { Page } from '@playwright/test';
import type { VexlaNet as RequestLayer } from '#core/offline/vexla-net.ts';

declare global {
  var VexlaNet: typeof RequestLayer;
  var heard: (string | undefined)[] | undefined;
}

/** The layer loads after the page's first view. */
export async function requestLayerLoaded(page: Page): Promise<void> {
  await page.waitForFunction(() => 'VexlaNet' in globalThis);
}

/** Subscribes the page to a topic, and waits until a stream that carries it is open. */
export async function followTopic(page: Page, topic: string): Promise<void> {
  await requestLayerLoaded(page);
  const opened = page.waitForResponse(new RegExp(`/realtime/stream\\?topics=.*${topic}`));
  await page.evaluate((name) => {
    VexlaNet.subscribe(name, ({ subject }) => (globalThis.heard ??= []).push(subject));
  }, topic);
  await opened;
}

export const heardEvents = (page: Page) => page.evaluate(() => globalThis.heard);
