/*
 * Lists the deleted customers and lets each be restored or deleted for good. One resource holds
 * the rows of the customer trash, and the two handlers send their requests by trashId. Both name
 * that resource and the customer book for reload, and TrashList is handed the handlers along with
 * the wording of the purge question.
 */
import type { CustomerTrashEntry } from '#contract/accounting/party.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { textColumn } from '#ui/table/columns.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import { accountingInQuery } from '../accounting-api.ts';
import { customers } from '../customers/customer-book.ts';

/**
 * The customer_name_taken code gets its own text, since the user can solve it by renaming the
 * other party first; the fallback is for failures without such a text.
 */
function restoreFailure(failure: Failure): string {
  return failureText(failure, {
    fallback: lang('Could not restore this customer.', 'Imeshindwa kumrejesha mteja huyu.'),
    codes: {
      customer_name_taken: lang(
        'Another customer or supplier already has this name. Rename that one first, then restore.',
        'Tayari kuna mteja au msambazaji mwenye jina hili. Badilisha jina lake kwanza, kisha urejeshe.',
      ),
    },
  });
}

export function DeletedCustomers() {
  const deleted = useResource(() => accountingInQuery.rows('GET /accounting/customer-trash', 'customers?'));

  // The trashId names the trash entry, not the customer, whose customerId has a column of its own.
  // Both lists are reloaded because the customer moves from one to the other.
  const restore = ({ trashId }: CustomerTrashEntry) =>
    runRequest({
      request: () =>
        accountingInQuery.call('POST /accounting/customer-trash/:trashId/restore', { params: { trashId }, body: {} }),
      success: lang('Customer restored.', 'Mteja amerejeshwa.'),
      failure: restoreFailure,
      reload: [deleted, customers],
    });

  // Asks nothing itself, as runRequest gets no confirm here; the question is handed to TrashList
  // as purgeQuestion.
  const purge = ({ trashId }: CustomerTrashEntry) =>
    runRequest({
      request: () => accountingInQuery.call('DELETE /accounting/customer-trash/:trashId', { params: { trashId } }),
      success: lang('Deleted forever.', 'Imefutwa kabisa.'),
      failure: lang('Could not delete this customer.', 'Imeshindwa kumfuta mteja huyu.'),
      reload: [deleted, customers],
    });

  // An entry may lack its displayName or the stored customer, so the name falls back from the
  // first to the second, and the contact column reads phone and email through optional chaining.
  return (
    <TrashList<CustomerTrashEntry>
      title={lang('Deleted customers', 'Wateja waliofutwa')}
      description={lang(
        'Restoring brings the customer back under the same ID, with every document still linked.',
        'Kurejesha kunamrudisha mteja kwa namba ileile, na hati zake zote.',
      )}
      source={deleted}
      rowKey={(entry) => entry.trashId}
      columns={[
        textColumn(WORDS.customer(), (entry) => entry.displayName || entry.customer?.displayName, {
          strong: true,
        }),
        textColumn(lang('ID', 'Namba'), (entry) => entry.customerId),
        textColumn(lang('Contact', 'Mawasiliano'), ({ customer }) =>
          dotted(formatPhone(customer?.phone), customer?.email),
        ),
      ]}
      deletedAt={(entry) => entry.deletedAt}
      restore={restore}
      purge={purge}
      words={{
        purgeQuestion: lang(
          'Delete this customer forever? They can no longer be restored. Their documents keep the name they were issued under.',
          'Futa mteja huyu kabisa? Hataweza kurejeshwa. Hati zake zitabaki na jina lake.',
        ),
      }}
      failed={lang('Could not load deleted customers.', 'Imeshindwa kupakia wateja waliofutwa.')}
      empty={lang('No deleted customers.', 'Hakuna wateja waliofutwa.')}
    />
  );
}
