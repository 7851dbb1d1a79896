import { signal } from '@preact/signals';
import type { OnlineStore } from '#contract/ecommerce/records.ts';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { storeData, storeSetup } from '../store-data.ts';

/** Filled while the set-up form is on show. `save` resolves with nothing when the form was not saved. */
export const setupForm = signal<{
  save: () => Promise<{ data: OnlineStore } | undefined>;
  markPublished: () => void;
}>();

export const defaultStoreHost = (slug: string | null | undefined) =>
  `${slug || 'your-store'}.${deployment.storefrontDomain}`;

function askForSetup(): void {
  showSection('setup');
  toast(lang('Enter a store name and save first', 'Weka jina la duka kisha uhifadhi kwanza'), 'warning');
}

export async function previewStore(): Promise<void> {
  const setup = await storeSetup.load();
  if (!setup.ok) return toast(failureText(setup), 'error');
  const slug = setup.data.store?.store_slug || (await setupForm.value?.save())?.data.store_slug;
  return slug ? void openExternal(getStorefrontPath(slug)) : askForSetup();
}

/** Before the first save this only saves, with the status that the form's switch shows. */
export async function publishStore(): Promise<unknown> {
  const setup = await storeSetup.load();
  if (!setup.ok) return toast(failureText(setup), 'error');
  const { store } = setup.data;
  if (!store) return setupForm.value ? setupForm.value.save() : askForSetup();

  const isPublished = await runRequest({
    request: () =>
      storeData.call('PUT /ecommerce/stores/:storeId', {
        params: { storeId: store.store_id },
        body: { store_status: 'published' },
      }),
    success: lang('Store published! Opening ', 'Duka limechapishwa! Inafungua ') + defaultStoreHost(store.store_slug),
    failure: lang('Failed to publish', 'Imeshindwa kuchapisha'),
  });
  if (!isPublished) return undefined;
  setupForm.value?.markPublished();
  return store.store_slug && openExternal(getStorefrontPath(store.store_slug));
}
