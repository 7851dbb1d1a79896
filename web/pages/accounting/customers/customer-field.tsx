/*
 * Lets a document pick its customer from the book or add one on the spot. The shared customer
 * resource is mapped to picker options, so the picker follows the book as it loads or changes. The
 * document keeps both an id and a name, and the two have to change together. A new customer can
 * come from the picker itself or from the link beside the label, and both use the same dialog.
 */
import { batch, computed } from '@preact/signals';
import type { Customer } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import type { ResourceState } from '#core/requests/resource.ts';
import { isWholesaleCustomer } from '#features/wholesale/wholesale-book.ts';
import { WholesaleMark } from '#features/wholesale/wholesale-mark.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { customers } from './customer-book.ts';
import { openNewCustomerModal } from './customer-dialog.tsx';

/**
 * The second line joins the email and the company, leaving out a company that merely repeats the
 * display name. With no email and a repeated company the join is an empty string, so the phone is
 * shown, or the id when there is no phone.
 */
function customerOption({ customerId, displayName, companyName, email, phone }: Customer): Option {
  return {
    value: customerId,
    label: displayName || lang('Unnamed', 'Bila jina'),
    sub: [email, companyName !== displayName && companyName].filter(Boolean).join(' | ') || phone || customerId,
    initialsOf: displayName || 'Customer',
    keywords: `${phone ?? ''} ${companyName ?? ''}`,
    aside: isWholesaleCustomer(customerId) ? lang('Wholesale', 'Jumla') : undefined,
  };
}

/**
 * Offers the picker the same state and load pair as the customer book, but with options in place
 * of customers.
 */
const customerOptions = {
  state: computed((): ResourceState<Option[]> => {
    // States other than loaded pass through unchanged, so the picker sees loading and failure just
    // as the book reports them.
    const state = customers.state.value;
    return state.status === 'loaded' ? { ...state, data: state.data.map(customerOption) } : state;
  }),
  load: async () => mapResult(await customers.load(), (book) => book.map(customerOption)),
};

/**
 * Gives undefined when the dialog ends without a customer, so nothing is selected.
 */
async function createCustomer(name: string) {
  const customer = await openNewCustomerModal(name);
  return customer && customerOption(customer);
}

/** A document's customer. The stored name shows at once, also before the book has arrived or when it lacks them. */
export function CustomerField({ fields }: { fields: Fields<{ customerId: string; customerName: string }> }) {
  const { customerId, customerName } = fields;

  // The link beside the label has no search text to pass on, so the dialog opens with an empty
  // name. Leaving it without a customer keeps the current choice.
  async function addCustomer() {
    const created = await createCustomer('');
    if (!created) return;
    // Both signals change in one batch, so nothing renders with the new id beside the old name.
    batch(() => {
      customerId.value = created.value;
      customerName.value = created.label;
    });
  }

  return (
    <PickerField
      class="is-double"
      field={customerId}
      nameField={customerName}
      label={WORDS.customer()}
      placeholder={lang('Search or add a customer', 'Tafuta au ongeza mteja')}
      noMatch={lang('No customers found', 'Hakuna mteja aliyepatikana')}
      // A document that came from elsewhere may name a customer who is not in the book.
      allowFreeText={!customerId.value && customerName.value !== ''}
      required={lang('Please select a customer.', 'Tafadhali chagua mteja.')}
      options={customerOptions}
      ofPeople
      create={createCustomer}
      hint={isWholesaleCustomer(customerId.value) && <WholesaleMark customerId={customerId.value} />}
      labelAction={
        <Button variant="link" tabIndex={-1} onClick={addCustomer}>
          + {lang('New Customer', 'Mteja Mpya')}
        </Button>
      }
    />
  );
}
