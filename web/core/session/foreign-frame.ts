// In every page's head script, so it takes no more of the deployment than it needs.
declare const __OWN_HOSTS__: string[];

/** A staff page and Mail stand in no other site's frame. A page can say otherwise: `data-framed-by="anyone"`. */
function mayBeFramed(): boolean {
  const { access, framedBy } = document.documentElement.dataset;
  return framedBy ? framedBy === 'anyone' : access !== 'signed-in';
}

function isOwn(address: string): boolean {
  const { protocol, host, hostname } = Object.assign(document.createElement('a'), { href: address });
  return (
    (protocol === location.protocol && host === location.host) ||
    __OWN_HOSTS__.some((own) => hostname === own || hostname.endsWith(`.${own}`))
  );
}

function framingAddresses(): string[] {
  if ('ancestorOrigins' in location) return [...location.ancestorOrigins];
  try {
    return [window.top?.location.href ?? 'about:blank'];
  } catch {
    return [document.referrer || 'about:blank'];
  }
}

/**
 * Production may not send the header that keeps other sites from laying a signed-in page under their own buttons. The
 * page then ends here, before it has drawn or asked for anything, and leaves a link to itself. Answers whether it did.
 */
export function leaveForeignFrame(name: string): boolean {
  if (window.top === window || mayBeFramed() || framingAddresses().every(isOwn)) return false;
  const link = Object.assign(document.createElement('a'), {
    href: location.origin + location.pathname,
    target: '_blank',
    rel: 'noopener',
    textContent: name,
  });
  // The rest of the page arrives as hidden text. A stopped page would never paint the link.
  // oxlint-disable-next-line no-restricted-properties -- holds no outside text
  document.write('<body><plaintext style="display:none">');
  document.body.prepend(link);
  return true;
}
