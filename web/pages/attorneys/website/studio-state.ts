import { batch, signal } from '@preact/signals';
import type { PublicSite, Website } from '#contract/attorneys/website/site.ts';
import { wholeWebsite } from '#contract/attorneys/website/themes.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { tenant } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { type Field, fieldsOf } from '#ui/form/field.ts';
import { firm, firmSettings } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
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
      dirty.value = true;
    },
  };
}

export const editor = edited(wholeWebsite({}, ''));
export const editorFields = fieldsOf(editor);

const domain = edited({ slug: '', status: 'draft', customDomain: '' });
export const domainFields = fieldsOf(domain);

export const edit = (changes: Partial<Website>) => void (editor.value = { ...editor.value, ...changes });

export function startFrom(site: PublicSite | null | undefined): void {
  const letterhead = firmSettings.data?.letterhead?.split('\n')[0]?.trim();
  batch(() => {
    editor.value = wholeWebsite(site?.website, site?.branding?.title || letterhead || tenant.peek()?.displayName || '');
    domain.value = { slug: site?.slug ?? '', status: site?.status || 'draft', customDomain: site?.customDomain ?? '' };
    dirty.value = false;
  });
}

/** Publishing changes the status only in the request, so a failure leaves the site a draft. */
export function saveWebsite({ publish = false } = {}) {
  const [website, address] = [editor.value, domain.value];
  const { firmName: title, tagline, primaryColor, logoUrl } = website;
  const branding = textsToSend({ title, tagline, primaryColor, logoUrl });
  const body = { ...address, status: publish ? 'live' : address.status, branding, website };

  function onSaved(site: PublicSite) {
    const typedMeanwhile = editor.value;
    startFrom(site);
    if (typedMeanwhile !== website) editor.value = typedMeanwhile;
  }

  return runRequest({
    request: () => whenOk(firm.call('PATCH /attorneys/public-sites', { body }), onSaved),
    success: publish ? lang('Website published', 'Tovuti imechapishwa') : lang('Website saved', 'Tovuti imehifadhiwa'),
    failure: firmFailure(),
  });
}

export async function whileBusy<Data>(pending: Promise<Result<Data>>): Promise<Result<Data>> {
  aiBusy.value = true;
  return pending.finally(() => (aiBusy.value = false));
}

/** For a request whose reply takes the place of what is being edited. */
export function replaceSite(request: () => Promise<Result<{ site?: PublicSite }>>, success: string) {
  return runRequest({
    confirm: dirty.value
      ? lang('Your unsaved changes will be replaced. Continue?', 'Mabadiliko yasiyohifadhiwa yatapotea. Endelea?')
      : undefined,
    request: () => whenOk(whileBusy(request()), ({ site }) => site && startFrom(site)),
    success,
    failure: firmFailure(),
  });
}
