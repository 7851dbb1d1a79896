/*
 * Carries out what can be done to several selected products at once, deleting them or moving them
 * to a category, and also creates a single category. The two bulk changes send the ids in chunks,
 * add up the counts the server reports, and tell the user how many succeeded and how many did not.
 * Both answer true once the requests have been sent, even if some items failed, and false if the
 * user backed out or the change was never begun.
 */
import type { Item } from '#contract/inventory/item.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { failureText, mapResult, succeed, type Result } from '#core/requests/request.ts';
import { sanitizeItemCategory } from '#features/add-item/item-categories.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { inventoryData } from '../catalog/inventory-data.ts';
import { CategoryField } from './category-field.tsx';
import { readTraces } from './delete-item.ts';

/**
 * The most ids in one request: 1000 items go out as 400, 400 and 200.
 */
const IDS_PER_REQUEST = 400;

const itemCount = (count: number) => lang(counted(count, 'item'), `bidhaa ${count}`);

/** Sends the ids in chunks, one after another, and answers how many were done. A failed chunk does not stop the next. */
function sendInChunks(items: readonly Item[], send: (itemIds: string[]) => Promise<Result<number>>): Promise<number> {
  return writeInBulk(async () => {
    // Adds up the counts that the server answers with and not the chunk sizes, so items that it
    // skipped are not reported as done. A failed chunk adds nothing.
    let done = 0;
    for (let start = 0; start < items.length; start += IDS_PER_REQUEST) {
      const result = await send(items.slice(start, start + IDS_PER_REQUEST).map(({ itemId }) => itemId));
      if (result.ok) done += result.data;
    }
    return done;
  });
}

/**
 * Any failure turns the plain message into a warning that also gives the number that failed.
 */
function reportOutcome(summary: string, failed: number): void {
  if (failed === 0) toast(summary);
  else toast(summary + lang(` · ${failed} failed`, ` · ${failed} zimeshindwa`), 'warning');
}

export async function invBulkDeleteSelected(items: readonly Item[]): Promise<boolean> {
  // The stock and invoices are read before the question, because the question has to tell what the
  // deletion will cost.
  const traces = await forDialog(readTraces(items));
  if (!traces) return false;
  // The second trace holds one number for each item found on invoices, so its length is the number
  // of items sold and not the number of invoices.
  const [stock, { length: sold }] = traces;
  // Unknown stock stops the deletion, since the user could not be told what would be written off.
  // Missing invoice counts do not; that note is then simply absent.
  if (!stock.ok) {
    toast(failureText(stock, lang('Failed to read their stock.', 'Imeshindwa kusoma stoki yake.')), 'error');
    return false;
  }
  const { held } = stock.data;
  const value = formatMoney(stock.data.value);
  const writtenOff = lang(
    ` ${held} of them still ${held === 1 ? 'holds' : 'hold'} stock worth ${value} in all, which is written off.`,
    ` Kati yake ${held} bado zina stoki yenye thamani ya ${value} kwa jumla, ambayo itaondolewa vitabuni.`,
  );
  const invoiced = lang(
    ` ${sold} of them ${sold === 1 ? 'was' : 'were'} sold on invoices. If one was entered twice, put the right item on its invoices first.`,
    ` Kati yake ${sold} ziliuzwa kwenye ankara. Kama moja iliingizwa mara mbili, kwanza weka bidhaa sahihi kwenye ankara zake.`,
  );
  // Each note appears only when its count is above zero. With 5 items of which 2 hold stock and
  // none was sold, only the write-off is mentioned.
  const notes = (held ? writtenOff : '') + (sold ? invoiced : '');
  const question = lang(
    `Delete ${itemCount(items.length)}?${notes} Stock movement history for these items is removed too. This cannot be undone.`,
    `Futa ${itemCount(items.length)}?${notes} Historia ya mabadiliko ya stoki yake itafutwa pia. Hatua hii haiwezi kutenduliwa.`,
  );
  if (!(await vxConfirm(question))) return false;
  toast(lang(`Deleting ${counted(items.length, 'item')}…`, `Inafuta bidhaa ${items.length}…`), 'info');
  // A reply without a count is taken as 0 deleted, so its items are reported as failed and not as
  // done.
  const deleted = await sendInChunks(items, async (itemIds) =>
    mapResult(
      await inventoryData.call('POST /inventory/items/bulk-delete', { body: { itemIds } }),
      (reply) => reply.deleted ?? 0,
    ),
  );
  // With 450 items and a failed second chunk, deleted is 400 and the message warns that 50 failed.
  reportOutcome(
    lang(`Deleted ${counted(deleted, 'item')}`, `Bidhaa ${deleted} ${haveBeen(deleted, 'futwa')}`),
    items.length - deleted,
  );
  return true;
}

/**
 * Shared by both category dialogs. It rejects a name of which sanitizeItemCategory leaves nothing.
 */
function checkCategory({ name }: { name: string }) {
  return {
    name:
      !sanitizeItemCategory(name) && lang('Enter a category, not an item type.', 'Andika kundi, si aina ya bidhaa.'),
  };
}

export async function invBulkChangeCategory(items: readonly Item[]): Promise<boolean> {
  const updated = await openFormDialog({
    title: lang(`Change Category for ${itemCount(items.length)}`, `Badilisha Kundi la ${itemCount(items.length)}`),
    description: lang('Pick an existing category or type a new one.', 'Chagua kundi lililopo au andika jipya.'),
    size: 'small',
    submitLabel: lang('Apply', 'Tekeleza'),
    initial: { name: '' },
    validate: checkCategory,
    async submit({ name }) {
      // The field still holds the text as typed, so it is sanitized again here; validation only
      // tested the result and did not keep it.
      const category = sanitizeItemCategory(name);
      const done = await sendInChunks(items, async (itemIds) =>
        mapResult(
          await inventoryData.call('POST /inventory/items/bulk-category', { body: { itemIds, category } }),
          (reply) => reply.updated ?? 0,
        ),
      );
      // Succeeds even when chunks failed, so that the dialog closes and the message afterwards
      // tells how many items were changed.
      return succeed(done);
    },
    body: ({ fields }) => <CategoryField field={fields.name} />,
  });
  // Compared with undefined because 0 is a real outcome: the form was sent but no item changed,
  // and that still has to be reported.
  if (updated === undefined) return false;
  reportOutcome(
    lang(`Updated ${counted(updated, 'item')}`, `Bidhaa ${updated} ${haveBeen(updated, 'sasishwa')}`),
    items.length - updated,
  );
  return true;
}

export function openNewCategoryPrompt() {
  return openFormDialog({
    title: lang('New Category', 'Kundi Jipya'),
    size: 'small',
    submitLabel: lang('Create', 'Unda'),
    initial: { name: '' },
    validate: checkCategory,
    async submit({ name }) {
      const result = await inventoryData.call('POST /inventory/categories', {
        body: { name: sanitizeItemCategory(name) },
      });
      // On success the result itself goes back to the dialog; otherwise a text is returned as the
      // error, with its own wording for a name that is already taken.
      if (result.ok) return result;
      return result.data.error === 'category_already_exists'
        ? lang('Category already exists', 'Kundi hili tayari lipo')
        : lang('Could not create category', 'Imeshindwa kuunda kundi');
    },
    // Shows the name as typed, only trimmed, which can differ from the sanitized name that was
    // sent.
    success: (_saved, { name }) => lang(`Category "${name.trim()}" created`, `Kundi "${name.trim()}" limeundwa`),
    body: ({ fields }) => (
      <TextField label={WORDS.name()} placeholder={lang('e.g. Beverages', 'mf. Vinywaji')} field={fields.name} />
    ),
  });
}
