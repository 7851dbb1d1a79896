import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import type { Action } from '#ui/actions/menu.tsx';

export type Documents = readonly AccountingDocument[];
export type Untick = (done: Documents) => void;

export interface BulkRules {
  /** What one and several are called, in the page's language: `['invoice', 'invoices']`. */
  nouns: [one: string, many: string];
  /** For a list whose rows are not accounting documents on the server, as purchase orders are not. */
  voidRequest?: (id: string) => Promise<Result<{ pendingApproval?: boolean }>>;
  trashRequest?: (id: string) => Promise<Result>;
  isVoided?: (document: AccountingDocument) => boolean;
  /** Where deleted ones lie, in the page's language. The page's own Trash unless given. */
  trash?: string;
}

export function countedNoun(count: number, [one, many]: BulkRules['nouns']): string {
  const noun = count === 1 ? one : many;
  return lang(`${count} ${noun}`, `${noun} ${count}`);
}

const removal = () => import('./remove-in-bulk.ts');

export function bulkActions(ticked: Documents, untick: Untick, rules: BulkRules): Action[] {
  return [
    { label: lang('Void', 'Batilisha'), run: async () => (await removal()).voidAll(ticked, untick, rules) },
    {
      label: lang('Move to Trash', 'Hamishia Tupioni'),
      danger: true,
      run: async () => (await removal()).trashAll(ticked, untick, rules),
    },
  ];
}
