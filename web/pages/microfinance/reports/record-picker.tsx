/*
 * Lets a person search for one client or loan in a dialog and resolves with the chosen id.
 * `pickClient` and `pickLoan` each describe a `Picking`: the words and the search to use. `pick`
 * opens `RecordPicker` with it, and a click on an item closes the dialog with that item's value.
 */
import { useSignal } from '@preact/signals';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { searchClients, searchLoans } from '../pickers/record-pickers.tsx';

interface Picking {
  title: string;
  /**
   * Shown when a search succeeds but finds nothing.
   */
  empty: string;
  /**
   * Takes the text alone, so any other limit, such as the client of a loan, must be captured in
   * the function itself.
   */
  search: (text: string) => Promise<Result<Option[]>>;
}

function RecordPicker({ title, empty, search, onPick }: Picking & { onPick: (id: string) => void }) {
  const typed = useSignal('');
  // Kept apart from `typed`, which follows the input. Only this signal feeds the search, so
  // keystrokes do not start requests until the box calls `onSearch`.
  const asked = useSignal('');
  // The search text starts as '', so the first request asks without any text, and each change of
  // `asked` calls for a new one.
  const found = useResource(() => search(asked.value), [asked.value]);
  return (
    <Dialog id="mfRptPickerOverlay" title={title}>
      <Stack gap="small">
        <SearchBox
          id="mfRptPickerInput"
          value={typed.value}
          onInput={(text) => (typed.value = text)}
          onSearch={(text) => (asked.value = text)}
        />
        <Loaded resource={found} loading={<EmptyState compact>{lang('Searching...', 'Inatafuta...')}</EmptyState>}>
          {(options) =>
            options.length === 0 ? (
              <EmptyState compact>{empty}</EmptyState>
            ) : (
              <ItemList label={title}>
                {options.map(({ value, label, sub }) => (
                  <Item key={value} title={label} detail={sub} onClick={() => onPick(value)} />
                ))}
              </ItemList>
            )
          }
        </Loaded>
      </Stack>
    </Dialog>
  );
}

/**
 * `close` serves directly as `onPick`: the id it receives becomes the result of the dialog's
 * promise.
 */
const pick = (picking: Picking) => openDialog<string>((close) => <RecordPicker {...picking} onPick={close} />);

/** Both resolve with the record's id, or with nothing when the person backs out. */
export function pickClient(): Promise<string | undefined> {
  return pick({
    title: lang('Pick a client', 'Chagua mteja'),
    empty: lang('No clients match.', 'Hakuna.'),
    search: searchClients,
  });
}

/**
 * The client is optional and goes to `searchLoans` as it is, so a caller can offer loans before a
 * client has been chosen.
 */
export function pickLoan(clientId: string | undefined): Promise<string | undefined> {
  return pick({
    title: lang('Pick a loan', 'Chagua mkopo'),
    empty: lang('No loans match.', 'Hakuna.'),
    // The found loans are relabelled for this dialog: number and product in the title, then
    // client, principal and status in the line below. The `value` stays untouched, since it is
    // what the promise resolves with.
    search: async (text) =>
      mapResult(await searchLoans(text, clientId), (found) =>
        found.map(({ value, loan }) => ({
          value,
          label: `${loan.loanNumber} — ${loan.productName}`,
          sub: dotted(loan.clientName, formatMoney(loan.principalAmount), statusLook(loan.status).label),
        })),
      ),
  });
}
