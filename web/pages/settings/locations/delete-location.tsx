/*
 * Runs the dialog that moves a location's records elsewhere and puts the location in the trash.
 * The branch or warehouse is first turned into a `Doomed`; the dialog then asks the server what it
 * holds and where that can go. The preview fills both the form and its choices, and submitting is
 * disabled until it has arrived. A failed preview closes the dialog with an error, as does a
 * location that has changed in the meantime.
 */
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { DeletePreview, LocationKind } from '#contract/company/location-trash.ts';
import type { Branch, Warehouse } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { branches } from '#core/session/locations.ts';
import { kindLabel } from '#features/location-kind.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { heldText } from './held-text.ts';
import { reloadLocations } from './location-requests.ts';
import { locationError, locationMessages } from './location-rules.ts';

interface Doomed {
  kind: LocationKind;
  id: string;
  name: string;
  title: string;
}

function doomedOf(location: Branch | Warehouse): Doomed {
  const { name } = location;
  // A warehouse carries a `branchId` as well, so it is the lack of `warehouseId` that marks a
  // branch.
  if (!('warehouseId' in location))
    return { kind: 'branch', id: location.branchId, name, title: lang('Delete branch', 'Futa tawi') };
  // Shops and warehouses are both sent as kind 'warehouse'; only the title tells them apart.
  const title =
    location.kind === 'warehouse' ? lang('Delete warehouse', 'Futa ghala') : lang('Delete shop', 'Futa duka');
  return { kind: 'warehouse', id: location.warehouseId, name, title };
}

/**
 * Falls back to the id while the branches are not loaded or when the branch is not among them.
 */
const branchName = (id: string) => branches.data?.find(({ branchId }) => branchId === id)?.name ?? id;

/**
 * No preview or an unknown branch gives an empty list, so callers can map or search it without a
 * check.
 */
const shopsOf = (preview: DeletePreview | undefined, id: string) =>
  preview?.destinations.find(({ branchId }) => branchId === id)?.shops ?? [];

/** The suggested shop when the branch has it, else its default one, else its first. */
function receivingShop(shops: ReturnType<typeof shopsOf>, suggestedId?: string): string {
  // If the branch has shops A and B, B is its default and the suggestion is C, then C is not found
  // and B is taken. A branch without shops gives an empty text, which `validate` refuses.
  const shop =
    shops.find(({ warehouseId }) => warehouseId === suggestedId) ??
    shops.find(({ isDefault }) => isDefault) ??
    shops[0];
  return shop?.warehouseId ?? '';
}

function announceDeleted(name: string, destination: string | undefined): void {
  toast(
    lang(
      `"${name}" deleted. Its records are now under ${destination}. You can restore it from Trash for 30 days.`,
      `"${name}" imefutwa. Kumbukumbu zake sasa ziko chini ya ${destination}. Unaweza kuirejesha kutoka Tupio ndani ya siku 30.`,
    ),
  );
}

function Holdings({ name, preview }: { name: string; preview: DeletePreview }) {
  // Empty when there is nothing to count; the notice then goes without a title.
  const held = heldText(preview.summary);
  return (
    <Notice title={held ? lang(`"${name}" holds ${held}.`, `"${name}" ina ${held}.`) : undefined}>
      {lang(
        'Nothing is lost: its records, stock and staff move to the place you choose, and you can restore it for 30 days.',
        'Hakuna kinachopotea: kumbukumbu, bidhaa na wafanyakazi wake huhamia utakapochagua, na unaweza kuirejesha ndani ya siku 30.',
      )}
    </Notice>
  );
}

/**
 * `kind` and `id` name the location being deleted, while the form's values name the place that
 * receives its records.
 */
function DeleteLocationDialog({ kind, id, name, title, close }: Doomed & { close: () => void }) {
  const preview = useSignal<DeletePreview>();

  // Returns undefined so that `submit` can pass it on: the message goes to a toast, because the
  // form that would show it is closing.
  function giveUp(message: string): undefined {
    close();
    toast(message, 'error');
  }

  const form = useForm({
    initial: { branchId: '', warehouseId: '' },
    // Checking the warehouse is enough, since a change of branch picks the warehouse anew and
    // leaves it empty when that branch has none.
    validate: ({ warehouseId }) => !warehouseId && locationMessages().destination_required,
    async submit({ branchId, warehouseId }) {
      // The form holds a branch in both cases, but it is sent only when a branch is being deleted.
      // For a shop or warehouse the receiving warehouse is enough.
      const destination = {
        destinationWarehouseId: warehouseId,
        ...(kind === 'branch' && { destinationBranchId: branchId }),
      };
      const result = await companyInQuery.call('POST /tenants/branches/trash', {
        body: { kind, locationId: id, ...destination },
      });
      if (result.ok) return result;
      const message = locationError(
        result,
        lang('Could not delete it. Nothing was changed.', 'Imeshindikana kufuta. Hakuna kilichobadilishwa.'),
      );
      // Other refusals stay in the open form, where another place can be chosen. After
      // `location_changed` the preview is out of date, so the lists are read again and the dialog
      // closes.
      if (result.data.error !== 'location_changed') return message;
      reloadLocations();
      return giveUp(message);
    },
    // For a branch, the name in the reply comes first and the loaded list is the fallback.
    onSaved({ entry }, { branchId }) {
      close();
      announceDeleted(
        name,
        kind === 'branch' ? (entry.destinationBranchName ?? branchName(branchId)) : entry.destinationWarehouseName,
      );
    },
  });

  // The empty dependency list asks for the preview once per opening, and the cleanup aborts a
  // request still running when the dialog goes away.
  useEffect(() => {
    const leaving = new AbortController();
    async function check() {
      const options = { query: { kind, id }, signal: leaving.signal };
      const result = await companyInQuery.call('GET /tenants/branches/delete-preview', options);
      // An aborted check must stop here, or a dialog the user has already closed would close again
      // and show an error.
      if (leaving.signal.aborted) return;
      const unchecked = lang(
        'Could not check what it holds. Please try again.',
        'Imeshindikana kukagua ina nini. Tafadhali jaribu tena.',
      );
      if (!result.ok) return giveUp(locationError(result, unchecked));
      // Starts from the first destination. With none, both form values become empty and `validate`
      // holds the form back.
      const branchId = result.data.destinations[0]?.branchId ?? '';
      // Done before `preview` is set, so that the fields first appear with their suggested values.
      form.reset({
        branchId,
        warehouseId: receivingShop(shopsOf(result.data, branchId), result.data.defaultDestinationWarehouseId),
      });
      preview.value = result.data;
    }
    void check();
    return () => leaving.abort();
  }, []);

  // A new receiving branch also resets the shop, as the old choice may not be listed under it. For
  // a shop or warehouse no branch field is shown, so the shops on offer stay those of the first
  // destination.
  return (
    <FormDialog
      danger
      id="loc-delete-modal"
      form={form}
      title={title}
      columns={1}
      submitLabel={lang('Move records and delete', 'Hamisha kumbukumbu na ufute')}
      busyLabel={lang('Moving records…', 'Inahamisha kumbukumbu…')}
      submitDisabled={!preview.value}
    >
      {preview.value ? (
        <>
          <Holdings name={name} preview={preview.value} />
          {kind === 'branch' && (
            <SelectField
              id="loc-delete-branch"
              field={form.fields.branchId}
              label={lang('Receiving branch', 'Tawi linalopokea')}
              options={preview.value.destinations.map(({ branchId }) => ({
                value: branchId,
                label: branchName(branchId),
              }))}
              onChange={(branchId) => form.set({ warehouseId: receivingShop(shopsOf(preview.value, branchId)) })}
            />
          )}
          <SelectField
            id="loc-delete-shop"
            field={form.fields.warehouseId}
            label={lang('Receiving shop or warehouse', 'Duka au ghala linalopokea')}
            options={shopsOf(preview.value, form.values.branchId).map((shop) => ({
              value: shop.warehouseId,
              label: `${shop.name} (${kindLabel(shop.kind)}${shop.isDefault ? lang(', default', ', msingi') : ''})`,
            }))}
          />
        </>
      ) : (
        <Text tone="neutral">{lang(`Checking what "${name}" holds…`, `Inakagua "${name}" ina nini…`)}</Text>
      )}
    </FormDialog>
  );
}

export function openDeleteLocation(location: Branch | Warehouse) {
  return openDialog((close) => <DeleteLocationDialog {...doomedOf(location)} close={close} />);
}
