/**
 * Builds the two replies, both with status 503, that stand in for the network: a bilingual page
 * and a JSON error. The page carries its style and script inline, so it needs no further request.
 */
const NEVER_OPENED = {
  en: 'This page has not been opened on this device yet.',
  sw: 'Ukurasa huu bado haujafunguliwa kwenye kifaa hiki.',
};

/**
 * The empty href resolves to the page's own address, so Retry asks again for what the reader
 * wanted.
 */
const pageSaying = ({ en, sw }: typeof NEVER_OPENED) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Offline · Vexla</title>
<style>
  :root { color-scheme: light dark; font: 15px/1.5 system-ui, sans-serif; }
  body { display: grid; place-content: center; min-height: 90vh; margin: 0 24px; text-align: center; }
  h1 { margin: 0 0 8px; font-size: 20px; }
  p { margin: 0 0 8px; }
</style>
<h1>No internet connection</h1>
<p>${en}</p>
<p lang="sw">${sw}</p>
<p><a href="">Retry · Jaribu tena</a></p>
<script>addEventListener('online', () => location.reload())</script>
</html>`;

export function offlinePage(reason = NEVER_OPENED): Response {
  return new Response(pageSaying(reason), { status: 503, headers: { 'content-type': 'text/html; charset=utf-8' } });
}

export function offlineReply(): Response {
  return Response.json({ error: 'network_error' }, { status: 503 });
}
