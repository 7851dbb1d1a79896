/*
 * Keeps the website being edited in module-level signals, apart from the copy it started from, and
 * saves it. `startFrom` fills the editor and must run before a save, because `saveWebsite`
 * compares the edits with what was opened. A save reads the server's present site, joins the local
 * changes into it, sends the outcome and starts again from the reply. Requests that replace the
 * site go through `replaceSite` and end in `startFrom` as well.
 */
import { batch, signal } from '@preact/signals';
import { type PublicSite, type Website, WEBSITE_TEXTS } from '#contract/attorneys/website/site.ts';
import { wholeWebsite } from '#contract/attorneys/website/themes.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { tenant } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { type Field, fieldsOf } from '#ui/form/field.ts';
import { joinByAsking } from '#ui/form/join-by-asking.ts';
import { firm, firmSettings } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { whenOk } from './site-data.ts';

export const dirty = signal(false);
export const aiBusy = signal(false);

/** A value whose every edit marks the site as unsaved. */
function edited<Value>(first: Value): Field<Value> {
  const held = signal(first);
  return {
    get value() {
      return held.value;
    },
    set value(next) {
      held.value = next;
      // Each assignment sets this, even one with an equal value, so code that loads a site has to
      // clear it afterwards.
      dirty.value = true;
    },
  };
}

const BLANK = wholeWebsite({}, '');
const NO_ADDRESS = { slug: '', status: 'draft', customDomain: '' };

export const editor = edited(BLANK);
export const editorFields = fieldsOf(editor);

const domain = edited(NO_ADDRESS);
export const domainFields = fieldsOf(domain);

/**
 * Puts a new object in place of the old one. `saveWebsite` tells by identity whether something was
 * typed during a request, so changing the object in place would go unnoticed.
 */
export const edit = (changes: Partial<Website>) => void (editor.value = { ...editor.value, ...changes });

const NAV_TEXTS = ['title', 'titleSw', 'navLabel', 'navLabelSw'] as const;

/** Stored names may carry file codes in front, which no visitor should read. */
function withoutCodes(website: Website): Website {
  // Empty or missing texts give no entry, so spreading the outcome over the original leaves those
  // keys as they were.
  const cleaned = <Key extends string>(texts: Partial<Record<Key, string>>, keys: readonly Key[]) =>
    Object.fromEntries(keys.flatMap((key) => (texts[key] ? [[key, shownName(texts[key])]] : [])));
  return {
    ...website,
    ...cleaned(website, WEBSITE_TEXTS),
    pages: website.pages.map((page) => ({ ...page, ...cleaned(page, NAV_TEXTS) })),
    socialLinks: website.socialLinks.map((link) => ({ ...link, ...cleaned(link, ['platform', 'url']) })),
  };
}

function editorValues(site: PublicSite | null | undefined) {
  const letterhead = firmSettings.data?.letterhead?.split('\n')[0]?.trim();
  // The first name that isn't empty wins: the branding title, the letterhead's first line, the
  // tenant's display name. `peek` reads the tenant without subscribing the caller to it.
  const firmName = site?.branding?.title || letterhead || tenant.peek()?.displayName || '';
  return {
    website: withoutCodes(wholeWebsite(site?.website, firmName)),
    address: { slug: site?.slug ?? '', status: site?.status || 'draft', customDomain: site?.customDomain ?? '' },
  };
}

/** The site as the editor found it. */
let opened: ReturnType<typeof editorValues> = { website: BLANK, address: NO_ADDRESS };
/** As it was at the last try to save, unless that succeeded. */
let sent: (Website & typeof NO_ADDRESS) | undefined;

export function startFrom(site: PublicSite | null | undefined): void {
  opened = editorValues(site);
  sent = undefined;
  batch(() => {
    editor.value = opened.website;
    domain.value = opened.address;
    // Comes last, because both assignments above set it to true. The batch lets subscribers see
    // the three changes as one.
    dirty.value = false;
  });
}

/** What is saved: the site as it now stands, with only the changes that were made here. */
async function joinedSite(website: Website, address: (typeof opened)['address']) {
  // Website and address become one record for the join and are parted again below, so their keys
  // must stay distinct.
  const flat = (values: typeof opened) => ({ ...values.website, ...values.address });
  const mine = flat({ website, address });
  const joined = await joinByAsking({
    before: flat(opened),
    mine,
    sent,
    // The fresh copy passes through `editorValues` like the opened one, so default values and
    // cleaned names don't look like changes made elsewhere.
    read: async () => mapResult(await firm.call('GET /attorneys/public-sites'), ({ site }) => flat(editorValues(site))),
    entries: { pages: 'slug', socialLinks: 'platform' },
  });
  // Noted before the site is sent, so it is still there for the next try if sending fails. A
  // successful save clears it through `startFrom`.
  if (joined.ok) sent = mine;
  return mapResult(joined, ({ slug, status, customDomain, ...rest }) => ({
    website: rest,
    address: { slug, status, customDomain },
  }));
}

/** Publishing changes the status only in the request, so a failure leaves the site a draft. */
export function saveWebsite({ publish = false } = {}) {
  // These references are both what is sent and the mark by which `onSaved` recognises later edits.
  const [website, address] = [editor.value, domain.value];

  async function send(): Promise<Result<PublicSite>> {
    const joined = await joinedSite(website, address);
    if (!joined.ok) return joined;
    const { firmName: title, tagline, primaryColor, logoUrl } = joined.data.website;
    const branding = textsToSend({ title, tagline, primaryColor, logoUrl });
    const status = publish ? 'live' : joined.data.address.status;
    const body = { ...joined.data.address, status, branding, website: joined.data.website };
    return firm.call('PATCH /attorneys/public-sites', { body });
  }

  function onSaved(site: PublicSite) {
    const [typedSite, typedAddress] = [editor.value, domain.value];
    startFrom(site);
    // Text typed while the request ran is put back over the saved site, and the assignment marks
    // it as unsaved again.
    if (typedSite !== website) editor.value = typedSite;
    // The status comes from the reply, not from the typed address. After publishing a draft,
    // `typedAddress` still says `draft` while `domain` already says `live`; keeping the former
    // would show the site as unpublished.
    if (typedAddress !== address) domain.value = { ...typedAddress, status: domain.value.status };
  }

  return runRequest({
    request: () => whenOk(send(), onSaved),
    success: publish ? lang('Website published', 'Tovuti imechapishwa') : lang('Website saved', 'Tovuti imehifadhiwa'),
    failure: firmFailure(),
  });
}

export async function whileBusy<Data>(pending: Promise<Result<Data>>): Promise<Result<Data>> {
  aiBusy.value = true;
  // `finally` lowers the flag on a rejected promise as well, so the buttons that depend on it
  // don't stay disabled.
  return pending.finally(() => (aiBusy.value = false));
}

/** For a request whose reply takes the place of what is being edited. */
export function replaceSite(request: () => Promise<Result<{ site?: PublicSite }>>, success: string) {
  return runRequest({
    confirm: dirty.value
      ? lang('Your unsaved changes will be replaced. Continue?', 'Mabadiliko yasiyohifadhiwa yatapotea. Endelea?')
      : undefined,
    // The request is made inside this callback, not beforehand, and a reply without a site leaves
    // the editor untouched.
    request: () => whenOk(whileBusy(request()), ({ site }) => site && startFrom(site)),
    success,
    failure: firmFailure(),
  });
}
