import { deployment } from '#core/deployment.ts';

declare global {
  var dataLayer: unknown[] | undefined;
  var gtag: ((...command: unknown[]) => void) | undefined;
}

const TAG_SCRIPT = 'https://www.googletagmanager.com/gtag/js';
const LONGEST_WAIT_MS = 1200;

const WHATSAPP_LINK = /^(whatsapp:|https?:\/\/(wa\.me|(api|web|chat)\.whatsapp\.com)\/)/i;
const SIGN_UP_LINK = /^\/register\/?$|\/register\/?\?/;

/** Reports one conversion, then runs `next` once: when the tag answers, or sooner than keep the visitor waiting. */
export function fire(label: string, parameters: object = {}, next?: () => void, timeoutMs = LONGEST_WAIT_MS): void {
  let waiting = next;
  function goOn() {
    const action = waiting;
    waiting = undefined;
    action?.();
  }

  if (!deployment.adsTagId || !label || !globalThis.gtag) return goOn();
  try {
    const payload = {
      send_to: `${deployment.adsTagId}/${label}`,
      ...parameters,
      ...(next && { event_callback: goOn }),
    };
    globalThis.gtag('event', 'conversion', payload);
    if (next) setTimeout(goOn, timeoutMs);
  } catch {
    goOn();
  }
}

const VexlaAds = {
  fire,
  trackWhatsApp: () => fire(deployment.adsWhatsAppLabel),
  trackRegisterClick: () => fire(deployment.adsSignUpLabel),
};

export function conversionOf(href: string): 'trackWhatsApp' | 'trackRegisterClick' | undefined {
  if (WHATSAPP_LINK.test(href)) return 'trackWhatsApp';
  return SIGN_UP_LINK.test(href) ? 'trackRegisterClick' : undefined;
}

function loadTag(id: string): void {
  globalThis.gtag = function () {
    // The tag tells a command from data by its being an `arguments` object.
    (globalThis.dataLayer ??= []).push(arguments);
  };
  globalThis.gtag('js', new Date());
  globalThis.gtag('config', id);
  document.head.append(
    Object.assign(document.createElement('script'), { async: true, src: `${TAG_SCRIPT}?id=${encodeURIComponent(id)}` }),
  );
}

/** Counts clicks on WhatsApp and sign-up links, without holding them up. Without a tag id nothing is loaded. */
export function trackConversions(): void {
  Object.assign(globalThis, { VexlaAds });
  if (deployment.adsTagId) loadTag(deployment.adsTagId);
  document.addEventListener('click', ({ target }) => {
    const href = target instanceof Element ? target.closest('a[href]')?.getAttribute('href') : undefined;
    const conversion = conversionOf(href ?? '');
    if (conversion) VexlaAds[conversion]();
  });
}
