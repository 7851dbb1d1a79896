/*
 * Gives a job's client a customer account so that a portal link can be made for it. It fetches the
 * customers, lets the user pick one or create a new one, stores the id on the job and then mints
 * the link. The order matters: each step needs the id or the success of the one before.
 */
import type { ClearingJob } from '#contract/fleet/clearing/clearing-records.ts';
import { lang } from '#core/language.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { mintCustomerPortalLink } from '#features/customer-portal-link/portal-link.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { fleetData } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';

/**
 * Marks the "new customer" option in the same field that otherwise holds a customer id, so it must
 * never equal a real id.
 */
const AS_NEW = 'new';

/** A client who is a contact, or a name alone, has no account yet: it is chosen or created here, and kept on the job. */
export async function chooseClientAccount({ clearingJobId, clientName = '' }: ClearingJob): Promise<void> {
  const known = await forDialog(companyData.call('GET /accounting/customers'));
  if (!known) return;
  if (!known.ok) return toast(failureText(known), 'error');
  // This rowsOf unpacks a server reply, looking under the given keys; it is not the register
  // function of the same name.
  const customers = rowsOf(known.data, 'customers', 'items');
  const account = await openFormDialog<{ customerId: string }, { customerId: string }>({
    title: lang('Whose account is this?', 'Hii ni akaunti ya nani?'),
    description: lang(
      `${clientName} is not in the customer list yet.`,
      `${clientName} bado hayupo kwenye orodha ya wateja.`,
    ),
    size: 'small',
    submitLabel: lang('Save and create the link', 'Hifadhi na uunde kiungo'),
    initial: { customerId: AS_NEW },
    async submit({ customerId: chosen }) {
      let customerId = chosen;
      // The customer must exist before the job can point to it. A failed creation is returned at
      // once, leaving the job untouched.
      if (chosen === AS_NEW) {
        const created = await companyData.call('POST /accounting/customers', { body: { displayName: clientName } });
        if (!created.ok) return created;
        customerId = created.data.customerId ?? created.data.customer?.customerId ?? '';
      }
      const saved = await fleetData.call('POST /tarvolt360/clearing-jobs/update', {
        body: { clearingJobId, clientId: customerId },
        updates: true,
      });
      // On success the reply data is replaced by the chosen id, as that is what the dialog hands
      // back for the link.
      return saved.ok ? { ...saved, data: { customerId } } : saved;
    },
    body: ({ fields }) => (
      <SearchSelectField
        label={TRADE.client()}
        field={fields.customerId}
        ofPeople
        options={[
          { value: AS_NEW, label: lang(`New customer: ${clientName}`, `Mteja mpya: ${clientName}`) },
          ...customers.map(({ customerId, displayName, phone }) => ({
            value: customerId,
            label: displayName,
            sub: phone,
          })),
        ]}
      />
    ),
  });
  // Closing the dialog without saving gives no account, and then no link is made.
  if (account) await mintCustomerPortalLink({ customerId: account.customerId, displayName: clientName });
}
