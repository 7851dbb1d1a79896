/*
 * Holds what can be done with a customer, for the list rows and for the detail view alike. The
 * detail view passes its own close function into the shared actions, so that editing or deleting
 * ends it; a list row passes none. Opening by id goes through the loaded customer book and then
 * shows the same view.
 */
import type { Customer } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { mayMintPortalLink, mintCustomerPortalLink } from '#features/customer-portal-link/portal-link.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { accountingData } from '../accounting-api.ts';
import { showRecord } from '../frame/record-dialog.tsx';
import { messageAction, partyFacts } from '../parties/party-details.ts';
import { customers } from './customer-book.ts';

/**
 * The customer list passes this same value as its message group, so both places must keep using
 * the one constant.
 */
export const CUSTOMER_MESSAGES = 'accounting-customer-message';

/**
 * Resolves with true or false, which the remove action uses to decide whether to close the detail
 * view.
 */
function deleteCustomer(customer: Customer): Promise<boolean> {
  return runRequest({
    confirm: {
      message: lang(
        'Delete this customer? They move to the Trash, and you can restore them from there.',
        'Futa mteja huyu? Atahamishiwa Tupioni, na unaweza kumrejesha kutoka hapo.',
      ),
      danger: true,
    },
    // The whole customer is passed as params, and its customerId fills the path.
    request: () => accountingData.call('DELETE /accounting/customers/:customerId', { params: customer, bare: true }),
    success: lang('Customer moved to the Trash.', 'Mteja amehamishiwa Tupioni.'),
    failure: lang('Failed to delete customer.', 'Imeshindwa kufuta mteja.'),
    reload: customers,
  });
}

/** `leave` closes the detail view, for actions that end it. */
export function customerActions(customer: Customer, leave?: () => void) {
  async function edit() {
    // The dialog code is fetched on the first edit. Without it the function stops here, before
    // leave, so the detail view stays open.
    const code = await forDialog(import('./customer-dialog.tsx'));
    if (!code) return;
    leave?.();
    void code.editCustomer(customer);
  }
  return {
    message: messageAction(customer, CUSTOMER_MESSAGES),
    edit: { label: WORDS.edit(), run: edit },
    remove: {
      label: WORDS.delete(),
      danger: true,
      // Leaves only after a delete that went through; a refused confirmation or a failed request
      // keeps the view as it was.
      run: async () => (await deleteCustomer(customer)) && leave?.(),
    },
  };
}

/**
 * The actions are built inside the callback because they need the close function it receives.
 */
export function viewCustomer(customer: Customer): void {
  showRecord((close) => {
    const { message, edit, remove } = customerActions(customer, close);
    // This is false for a user who may not create links, and the actions list below then holds
    // false in that place.
    const portalLink = mayMintPortalLink() && {
      label: lang('Portal link', 'Kiungo cha portal'),
      hint: lang('Create a magic link for this customer', 'Tengeneza kiungo cha kuingia cha mteja huyu'),
      run: () => mintCustomerPortalLink(customer),
    };
    return {
      id: 'customerDetailModal',
      title: lang('Customer: ', 'Mteja: ') + customer.displayName,
      facts: [{ label: lang('Customer ID', 'Namba ya Mteja'), value: customer.customerId }, ...partyFacts(customer)],
      actions: [message, portalLink, edit, remove],
    };
  });
}

/**
 * For callers that have just an id. A book that fails to load shows its own failure text, and an
 * id that is not in the book gets the not-found message.
 */
export async function viewCustomerById(id: string): Promise<void> {
  const book = await forDialog(customers.load());
  if (!book) return;
  if (!book.ok) return toast(failureText(book), 'error');
  const customer = book.data.find(({ customerId }) => customerId === id);
  if (customer) viewCustomer(customer);
  else toast(lang('Customer not found.', 'Mteja hakupatikana.'), 'error');
}
