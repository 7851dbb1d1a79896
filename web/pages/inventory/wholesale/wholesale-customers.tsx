/*
 * Lists the wholesale customers and lets an administrator add or remove them; other users see the
 * list with a notice in place of the picker. The list arrives as a prop, while the candidates to
 * add come from the accounting customers. Candidates already on the list are left out, and a
 * choice is sent at once, with no separate save step. Neither request edits the prop, so a change
 * shows only when the parent passes a new list.
 */
import type { ServedCustomer } from '#contract/accounting/customer-requests.ts';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { WholesaleCustomer } from '#contract/inventory/catalog.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { inventoryData } from '../catalog/inventory-data.ts';

/**
 * Kept at module level, so that each new picker loads through the same resource. The request has a
 * limit of 500, and the picker can offer only the customers that came back.
 */
const accountingCustomers = createResource<ServedCustomer[]>(() =>
  inventoryData.rows('GET /accounting/customers', 'customers?', { query: { limit: 500 } }),
);

/**
 * A function and not a constant, so that the role is read at each render.
 */
const canMarkWholesale = () => isAdministrator(actor.value);

async function loadCandidates(taken: readonly WholesaleCustomer[]) {
  // The defaults run from left to right, so id must come before customerId, which falls back to
  // it. Empty names are skipped as well as missing ones: id "c7" with name "" and displayName
  // "Asha" gives value "c7" and label "Asha", and with no name at all the label is "c7". The
  // filter comes after this step because it compares the settled id with those already taken.
  return mapResult(await accountingCustomers.load(), (customers) =>
    customers
      .map(({ id = '', customerId = id, name, displayName, email = '', phone = '' }) => ({
        value: customerId,
        label: name || displayName || customerId,
        sub: dotted(phone, email),
        customer: { customerId, displayName: name || displayName || customerId, email, phone },
      }))
      .filter(({ value }) => !taken.some(({ customerId }) => customerId === value)),
  );
}

/**
 * The body is the whole customer as loadCandidates built it, with the name, email and phone that
 * the list's columns show.
 */
function addWholesaleCustomer(customer: WholesaleCustomer) {
  const query = { tenantId: tenantId() };
  return runRequest({
    request: () => inventoryData.call('POST /inventory/wholesale/customers', { query, body: customer }),
  });
}

/**
 * Needs only the id. There is no confirm text here, unlike deleting a vendor: the customer can be
 * added again from the picker.
 */
function removeWholesaleCustomer({ customerId }: WholesaleCustomer) {
  return runRequest({
    request: () => inventoryData.call('DELETE /inventory/wholesale/customers', { query: { customerId } }),
  });
}

export function WholesaleCustomers({ customers }: { customers: WholesaleCustomer[] }) {
  // One answer per render decides the picker or the notice, the wording of the empty list and the
  // row action, so these cannot disagree.
  const mayChange = canMarkWholesale();
  return (
    <>
      {mayChange ? (
        <PickerField
          // A new picker for each new list: its box empties and it stops offering who was just added.
          key={customers.length}
          id="invWholesaleCustPicker"
          label={lang('Add a wholesale customer', 'Ongeza mteja wa jumla')}
          placeholder={lang('Search by name, email or phone…', 'Tafuta kwa jina, barua pepe au simu…')}
          noMatch={lang('No matching customer.', 'Hakuna mteja.')}
          limit={8}
          load={() => loadCandidates(customers)}
          ofPeople
          value=""
          onSelect={({ customer }) => void addWholesaleCustomer(customer)}
        />
      ) : (
        <Notice id="invWholesaleAdminOnly">
          {lang(
            'Only an administrator can add or remove wholesale customers.',
            'Msimamizi pekee anaweza kuongeza au kuondoa wateja wa jumla.',
          )}
        </Notice>
      )}
      <RecordList<WholesaleCustomer>
        id="invWholesaleCustomers"
        source={customers}
        rowKey={(customer) => customer.customerId}
        search={false}
        empty={
          mayChange
            ? lang(
                'No wholesale customers yet. Search above to add one.',
                'Bado hamna wateja wa jumla. Tafuta mteja hapo juu ili kumwongeza.',
              )
            : lang('No wholesale customers yet.', 'Bado hamna wateja wa jumla.')
        }
        columns={[
          textColumn(WORDS.name(), (customer) => customer.displayName, { strong: true }),
          textColumn(WORDS.email(), (customer) => customer.email),
          phoneColumn((customer) => customer.phone),
        ]}
        rowActions={
          mayChange
            ? (customer) => [{ label: WORDS.remove(), danger: true, run: () => removeWholesaleCustomer(customer) }]
            : undefined
        }
      />
    </>
  );
}
