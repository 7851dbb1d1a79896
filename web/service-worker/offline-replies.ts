const OFFLINE_PAGE = `<!doctype html>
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
<p>This page has not been opened on this device yet.</p>
<p lang="sw">Ukurasa huu bado haujafunguliwa kwenye kifaa hiki.</p>
<p><a href="">Retry · Jaribu tena</a></p>
</html>`;

export function offlinePage(): Response {
  return new Response(OFFLINE_PAGE, { status: 503, headers: { 'content-type': 'text/html; charset=utf-8' } });
}

export function offlineReply(): Response {
  return Response.json({ error: 'network_error' }, { status: 503 });
}
