/** WebKit gives a preloaded script's failure to each later import, after a reload too, until it is asked for as data. */
export async function forgetLostScripts(): Promise<void> {
  const preloaded = document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]');
  const signal = AbortSignal.timeout(5000);
  await Promise.allSettled(Array.from(preloaded, ({ href }) => fetch(href, { signal })));
}
