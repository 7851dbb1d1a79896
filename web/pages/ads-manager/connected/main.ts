/*
 * Handles the return from a platform's sign-in. A browser with a stored session and a key to
 * confirm goes on to the console's accounts; any other gets a card with the code, and perhaps a
 * jump to the app.
 */
import { withQuery } from '#core/requests/request.ts';
import { TOKEN_KEY } from '#core/session/session-keys.ts';
import { readStored } from '#core/storage/storage.ts';
import { startPublicPage } from '#shell/start-public-page.tsx';
import { returnCard } from './return-card.tsx';

const OPEN_APP_AFTER_MS = 400;

/**
 * Must be read before the address is cleaned below, which drops the query.
 */
const query = new URLSearchParams(location.search);
const [confirm, platform] = [query.get('confirm') ?? '', query.get('platform') ?? ''];
/**
 * Stripped first and cut afterwards, so 'ab c/12' gives 'abc12' and removed characters do not use
 * up the twelve.
 */
const code = (query.get('code') ?? '').replaceAll(/[^A-Za-z\d-]/g, '').slice(0, 12);
const appLink = query.get('app') === '1' ? `vexla-business://ads-connected?code=${code}` : undefined;

// The key must stay neither in the address bar nor in the history.
history.replaceState(null, '', location.pathname);

if (confirm && readStored(TOKEN_KEY)) {
  location.replace(`${withQuery('/ads-manager/', { confirm, platform, desk: 1, code, app: appLink && 1 })}#accounts`);
} else {
  startPublicPage(() => returnCard({ platform, code, appLink }));
  // The card is started first, so the code and the link are there if the app does not open.
  if (code && appLink) setTimeout(() => location.assign(appLink), OPEN_APP_AFTER_MS);
}
