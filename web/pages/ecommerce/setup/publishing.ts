/*
 * Previews and publishes the online store from any screen, whether or not the set-up form is open.
 * The form registers its handlers in `setupForm`, and these functions use them when the store has
 * no record or address yet. Both flows load the set-up first, then choose between the saved store,
 * the open form, and sending the user to the set-up section.
 */
import { signal } from '@preact/signals';
import type { OnlineStore } from '#contract/ecommerce/records.ts';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { storeData, storeSetup } from '../store-data.ts';

/** Filled while the set-up form is on show. `save` resolves with nothing when the form was not saved. */
export const setupForm = signal<{
  save: () => Promise<{ data: OnlineStore } | undefined>;
  /**
   * Checked before saving, because the save itself would fill in a default for a blank name.
   */
  isNamed: () => boolean;
  /** Turns the form's switch on, and answers how to put it back. */
  markPublished: () => () => void;
}>();

/**
 * Without a slug the placeholder `your-store` takes its place, so the text still reads as an
 * address.
 */
export const defaultStoreHost = (slug: string | null | undefined) =>
  `${slug || 'your-store'}.${deployment.storefrontDomain}`;

function askForSetup(): void {
  showSection('setup');
  toast(lang('Enter a store name and save first', 'Weka jina la duka kisha uhifadhi kwanza'), 'warning');
}

export async function previewStore(): Promise<void> {
  const setup = await storeSetup.load();
  if (!setup.ok) return toast(failureText(setup), 'error');
  // The stored slug wins; the form is saved only when there is none. A closed form or a save that
  // did not happen leaves this empty, and the user is sent to set-up.
  const slug = setup.data.store?.store_slug || (await setupForm.value?.save())?.data.store_slug;
  return slug ? void openAnsweredPage(getStorefrontPath(slug)) : askForSetup();
}

/**
 * With no slug there is no page to open, so a plain toast reports the success instead.
 */
function openPublished(slug: string | null | undefined): void {
  const ready = lang('Store published!', 'Duka limechapishwa!');
  const opened = lang('Store published! Opening ', 'Duka limechapishwa! Inafungua ') + defaultStoreHost(slug);
  if (slug) openAnsweredPage(getStorefrontPath(slug), { opened, ready });
  else toast(ready);
}

/** A store that is not saved yet is saved as a published one. */
async function publishNew(): Promise<void> {
  const form = setupForm.value;
  if (!form?.isNamed()) return askForSetup();
  // The switch must be on before `save`, since the status sent is taken from the form's values. If
  // nothing was saved, `undo` puts the switch back so the form does not claim a published store.
  const undo = form.markPublished();
  const saved = await form.save();
  return saved ? openPublished(saved.data.store_slug) : undo();
}

export async function publishStore(): Promise<unknown> {
  const setup = await storeSetup.load();
  if (!setup.ok) return toast(failureText(setup), 'error');
  const { store } = setup.data;
  if (!store) return publishNew();

  // An existing store needs just its status changed, so unsaved text in an open form is not sent
  // along.
  const isPublished = await runRequest({
    request: () =>
      storeData.call('PUT /ecommerce/stores/:storeId', {
        params: { storeId: store.store_id },
        body: { store_status: 'published' },
      }),
    failure: lang('Failed to publish', 'Imeshindwa kuchapisha'),
  });
  if (!isPublished) return undefined;
  // Brings an open form's switch in line with the server; otherwise its next save would send the
  // store back to draft. The undo it returns is not needed after a success.
  setupForm.value?.markPublished();
  return openPublished(store.store_slug);
}
