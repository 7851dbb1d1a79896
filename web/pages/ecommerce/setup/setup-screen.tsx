/*
 * Edits the store's details, search texts, domain and publication switch in one form. The form is
 * filled from the `storeSetup` resource through `valuesOf`, and `saveStore` normalises the values
 * before creating or updating the store. A successful save is written back to that resource, from
 * which the heading's status is drawn. While mounted, the form also publishes its handlers in
 * `setupForm`, so that the preview and publish actions can save it or turn its switch on.
 */
import { Sparkles } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import type { OnlineStore, StoreStatus } from '#contract/ecommerce/records.ts';
import { normalizeCustomDomain, normalizeStoreSlug } from '#contract/ecommerce/store-address.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { storeData, storeSetup } from '../store-data.ts';
import { failedToSave, publicationLook, STORE_WORDS } from '../store-words.ts';
import { CustomDomainCard } from './custom-domain.tsx';
import { defaultStoreHost, setupForm } from './publishing.ts';
import { storeHeading } from './store-heading.tsx';

/**
 * Turns a store, or none at all, into form values without nulls. It serves both the initial values
 * and `editedRecord`, so both see a record in the same shape.
 */
const valuesOf = (store: Partial<OnlineStore> | null | undefined) => ({
  storeName: store?.store_name ?? '',
  storeSlug: store?.store_slug ?? '',
  description: store?.description ?? '',
  contactEmail: store?.contact_email ?? '',
  contactPhone: store?.contact_phone ?? '',
  seoTitle: store?.seo_title ?? '',
  seoDescription: store?.seo_description ?? '',
  customDomain: store?.custom_domain ?? '',
  isPublished: store?.store_status === 'published',
});

/**
 * The switch knows two states, and `valuesOf` reads any status other than `published` as off;
 * saving with the switch off therefore sends `draft`.
 */
const statusOf = (isPublished: boolean): StoreStatus => (isPublished ? 'published' : 'draft');

/**
 * Creates the store when there is none yet and updates it otherwise. The switch is taken out of
 * the typed values and sent as `storeStatus`. A name of blanks only is trimmed to nothing and
 * saved as `My Store`. The slug and domain are normalised here again, because a submit need not
 * wait for the fields' blur handlers.
 */
function saveStore(store: OnlineStore | null | undefined, { isPublished, ...typed }: ReturnType<typeof valuesOf>) {
  const body = {
    ...typed,
    storeName: typed.storeName.trim() || 'My Store',
    storeSlug: normalizeStoreSlug(typed.storeSlug),
    customDomain: normalizeCustomDomain(typed.customDomain),
    storeStatus: statusOf(isPublished),
  };
  return store
    ? storeData.call('PUT /ecommerce/stores/:storeId', { params: { storeId: store.store_id }, body })
    : storeData.call('POST /ecommerce/stores', { body });
}

/**
 * `editedRecord` is given a reader of rows, but there is at most one store, so the store is
 * wrapped in a list of one, or an empty list when there is none.
 */
const readStores = async () =>
  mapResult(await storeSetup.reload({ quietly: true }), ({ store }): OnlineStore[] => (store ? [store] : []));

function SetupForm({ store }: { store: OnlineStore | null | undefined }) {
  /** Until somebody writes another one, or it is public. */
  const proposesAddress = useRef(!store?.store_slug);
  // `record` gets `undefined` instead of null for a store that does not exist yet.
  const form = useForm({
    initial: valuesOf(store),
    record: editedRecord(readStores, 'store_id', store ?? undefined, valuesOf),
    submit: (values) => saveStore(store, values),
    // The address is settled once saved, so later name changes must not alter it. The resource is
    // updated from the answer, and the submitted switch supplies the status if the answer has
    // none.
    onSaved(saved: OnlineStore, { isPublished }) {
      proposesAddress.current = false;
      const status = saved.store_status || statusOf(isPublished);
      storeSetup.update((setup) => ({ ...setup, store: { ...saved, store_status: status } }));
      toast(lang('Store settings saved!', 'Mipangilio ya duka imehifadhiwa!'));
    },
    failure: failedToSave(),
  });
  const { fields } = form;

  // Registers the handlers for as long as this form is mounted. The clean-up empties the signal,
  // so that publishing and previewing do not call into a form that is gone.
  useEffect(() => {
    function markPublished() {
      const before = form.values.isPublished;
      // With unsaved edits, just the switch is set and the typed text stays as it is. A form
      // without edits is instead reset to its own values with the switch on, so that publishing
      // does not count as an edit of its own.
      if (form.dirty.value) form.set({ isPublished: true });
      else form.reset({ ...form.values, isPublished: true });
      // Restores the switch alone; the other fields keep whatever was typed in the meantime.
      return () => form.set({ isPublished: before });
    }
    setupForm.value = { save: form.submit, isNamed: () => form.values.storeName.trim() !== '', markPublished };
    return () => void (setupForm.value = undefined);
  }, [form]);

  // The hint under the address field shows the normalised address while the field still holds the
  // raw text, which is replaced on blur.
  const slug = normalizeStoreSlug(fields.storeSlug.value);
  return (
    <Form form={form} columns={1} submitLabel={lang('Save Changes', 'Hifadhi Mabadiliko')}>
      <Card title={lang('Store details', 'Taarifa za duka')}>
        <FormGrid>
          <TextField
            id="storeName"
            field={fields.storeName}
            label={lang('Store name', 'Jina la duka')}
            placeholder="My Store"
            // Without an address nobody could open the store.
            onChange={(name) => {
              // Copies the name into the address while one is still being proposed. Typing in the
              // address field ends this, and emptying that field starts it again.
              if (proposesAddress.current) fields.storeSlug.value = normalizeStoreSlug(name);
            }}
          />
          <TextField
            id="storeSlug"
            field={fields.storeSlug}
            label={STORE_WORDS.slug()}
            hint={defaultStoreHost(slug)}
            onChange={(address) => (proposesAddress.current = address === '')}
            onBlur={() => (fields.storeSlug.value = normalizeStoreSlug(fields.storeSlug.value))}
          />
          <TextAreaField id="storeDesc" field={fields.description} label={WORDS.description()} rows={2} />
          <TextField
            id="storeEmail"
            type="email"
            field={fields.contactEmail}
            label={lang('Contact email', 'Barua pepe ya mawasiliano')}
          />
          <TextField
            id="storePhone"
            type="tel"
            field={fields.contactPhone}
            label={lang('Contact phone', 'Simu ya mawasiliano')}
          />
          <SwitchField
            wide
            id="storeStatusToggle"
            field={fields.isPublished}
            label={publicationLook(true).label}
            hint={lang('A draft store takes no orders.', 'Duka la rasimu halipokei oda.')}
          />
        </FormGrid>
      </Card>
      <Card
        title={lang('Search engines', 'Injini za utafutaji')}
        actions={
          <Button
            id="aiSeoBtn"
            size="small"
            icon={Sparkles}
            busyLabel={STORE_WORDS.thinking()}
            onClick={async () => (await import('./ai-seo.ts')).generateSeo(fields)}
          >
            {lang('AI Generate SEO', 'AI Iandike SEO')}
          </Button>
        }
      >
        <TextField id="storeSeoTitle" field={fields.seoTitle} label={STORE_WORDS.seoTitle()} />
        <TextAreaField id="storeSeoDesc" field={fields.seoDescription} label={STORE_WORDS.seoDescription()} rows={2} />
      </Card>
      <CustomDomainCard field={fields.customDomain} />
    </Form>
  );
}

/**
 * The form is built from loaded data, since its initial values and its first address proposal are
 * taken from the store it receives.
 */
export function View() {
  return (
    <Screen narrow id="tab-setup" title={STORE_WORDS.setup()} {...storeHeading()}>
      <Loaded resource={storeSetup}>{({ store }) => <SetupForm store={store} />}</Loaded>
    </Screen>
  );
}
