/*
 * Offers pickers for clients, loans, staff and groups, which work on an id held in a string field.
 * Clients and loans are looked up through `searchRecords`, which asks the server and falls back on
 * the rows the page already holds; staff and groups are offered from lists instead. The option
 * builders turn a row into a value, a label and a secondary text, and those for clients and loans
 * carry the whole row along. Most defaults stand before the caller's props, so a page can replace
 * them.
 */
import { type Client, clientDisplayName, type Group } from '#contract/microfinance/clients/client.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { typedPhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { roleName } from '#features/team/role-keys.ts';
import { memberOption, teamMembers } from '#features/team/team-members.ts';
import type { Field } from '#ui/form/field.ts';
import type { PickerProps } from '#ui/form/options/combobox.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { clients, groups, lendingData, loans, readClients, staff } from '../lending-data.ts';
import { branchName, clientName, ownName, staffName } from '../names.ts';
import { searchRecords } from './record-search.ts';

type RecordFieldProps<Item> = PickerProps<Item> & {
  field: Field<string>;
  valueLabel?: string | undefined;
  onSelect?: (item: Item) => void;
  onChange?: (id: string) => void;
};

/** Reads what a list holds, without starting its load. */
function heldBy<Row>({ state }: Resource<Row[]>): Row[] {
  // `peek` reads without subscribing, so a component that calls this is not drawn again when the
  // list arrives. A list that is pending or has failed counts as empty.
  const current = state.peek();
  return current.status === 'loaded' ? current.data : [];
}

const searching = () => lang('Searching...', 'Inatafuta...');

/** Offers the typed text itself, for an id that no list holds. */
const typedId = (noMatch: string) => ({
  noMatch,
  createsUnmatched: true,
  // The text becomes the id as it stands, with no check that such a record exists.
  create: (typed: string) => ({ value: typed, label: typed }),
  createLabel: (typed: string) => lang(`Use “${typed}” as the ID`, `Tumia “${typed}” kama ID`),
});

export function clientOption(client: Client): Option & { client: Client } {
  const { clientId, clientNumber, phoneNumber, nationalId } = client;
  const label = clientDisplayName(client) || clientId;
  const also = [clientNumber, nationalId ?? undefined, phoneNumber, typedPhone(phoneNumber)];
  return { value: clientId, label, sub: dotted(clientNumber, phoneNumber, nationalId), also, client };
}

export async function searchClients(text: string) {
  const found = await searchRecords(text, {
    ask: readClients,
    held: heldBy(clients),
    // These texts serve the filtering done in the page; the server is sent only what was typed and
    // a limit. Typing a ward or an email can thus find a client even where the server's own search
    // does not cover it.
    textsOf: (client) => {
      const { label, sub } = clientOption(client);
      return [label, sub, client.email, client.region, client.district, client.ward];
    },
  });
  return mapResult(found, (rows) => rows.map(clientOption));
}

/** With `create` it offers "+ New client"; without, an id can be typed in. */
export function ClientField(props: RecordFieldProps<Option & { client: Client }>) {
  // The id is needed for the name shown in the field. That `valueLabel` is set after the spread,
  // unlike the other defaults, because an undefined one in the props would otherwise wipe out the
  // name found from the id.
  const clientId = props.field.value;
  const ownRow = props.create
    ? {
        noMatch: lang('No matching client', 'Hakuna mteja'),
        createLabel: () => lang('+ New client', '+ Mteja mpya'),
        createsUnnamed: true,
      }
    : typedId(lang('No matching client - enter a Client ID directly', 'Hakuna mteja - andika Client ID moja kwa moja'));
  return (
    <PickerField
      label={lang('Client', 'Mteja')}
      placeholder={lang('Name, phone or ID number', 'Jina, simu au namba ya kitambulisho')}
      loadingText={searching()}
      search={searchClients}
      ofPeople
      {...ownRow}
      {...props}
      valueLabel={props.valueLabel || (clientId ? clientName({ clientId }) : undefined)}
    />
  );
}

function loanOption(loan: Loan): Option & { loan: Loan } {
  const phone = loan.clientPhone ?? loan.phoneNumber;
  // Only a missing balance falls back to the principal. With a principal of 500,000, a balance of
  // 0 is shown as 0, while an absent one is shown as 500,000.
  const owed = formatMoney(loan.outstandingPrincipal ?? loan.principalAmount);
  const sub = dotted(loan.clientName ?? loan.clientId, phone, loan.productName, owed, statusLook(loan.status).label);
  // Whoever has one loan is named in full, and need not be chosen.
  const also = [loan.clientName, phone, typedPhone(phone)];
  return { value: loan.loanId, label: loan.loanNumber || loan.loanId, sub, also, loan };
}

export async function searchLoans(text: string, clientId: string | undefined) {
  // Indexed by id so that each loan finds its borrower without a scan of the list. The map is
  // empty while the clients are not loaded, and loans are then matched by their own texts alone.
  const borrowers = new Map(heldBy(clients).map((client) => [client.clientId, client]));
  const found = await searchRecords(text, {
    ask: (query) => lendingData.rows('GET /mf/loans', 'loans?', { query: { ...query, clientId } }),
    held: heldBy(loans).filter((loan) => !clientId || loan.clientId === clientId),
    textsOf(loan) {
      const borrower = borrowers.get(loan.clientId);
      return [loan.loanNumber, loan.loanId, loanOption(loan).sub, borrower && clientOption(borrower).sub];
    },
  });
  return mapResult(found, (rows) => rows.map(loanOption));
}

/** With `clientId` it offers only that client's loans. */
export function LoanField({ clientId, ...props }: RecordFieldProps<Option & { loan: Loan }> & { clientId?: string }) {
  const loanId = props.field.value;
  return (
    <PickerField
      label={lang('Loan', 'Mkopo')}
      placeholder={lang('Loan number, client or phone', 'Namba ya mkopo, mteja au simu')}
      loadingText={searching()}
      search={(text) => searchLoans(text, clientId)}
      ofPeople
      {...typedId(lang('No matching loan - enter a Loan ID directly', 'Hakuna mkopo - andika Loan ID moja kwa moja'))}
      {...props}
      valueLabel={props.valueLabel || heldBy(loans).find((loan) => loan.loanId === loanId)?.loanNumber || loanId}
    />
  );
}

function staffBranch(userId: string): string | false {
  const branchId = tenantSettings.data?.mfStaffProfiles?.find((profile) => profile.userId === userId)?.branchId;
  return typeof branchId === 'string' && branchId !== '' && branchName(branchId);
}

/** The module's staff, else the whole team. The signed-in member is always among them. */
function staffChoices(): Option[] {
  // The team is used only when the staff list has arrived and is empty. While that list is
  // undefined nobody is listed from it, so the team does not show for a moment and then give way.
  const listed =
    staff.data?.length === 0
      ? (teamMembers.data ?? []).map(memberOption)
      : (staff.data ?? []).map(({ userId, role, email }) => ({
          value: userId,
          label: staffName(userId),
          sub: dotted(role ? roleName(role) : lang('Staff', 'Mfanyakazi'), email, staffBranch(userId)),
        }));
  const own = { value: actingUserId(), label: ownName(), sub: lang('Current user', 'Mtumiaji wa sasa') };
  // The id 'system' is not added, nor is a member who is already listed; otherwise the member goes
  // first.
  return own.value === 'system' || listed.some(({ value }) => value === own.value) ? listed : [own, ...listed];
}

export function StaffField(props: RecordFieldProps<Option>) {
  return (
    <PickerField
      label={lang('Loan officer', 'Afisa mikopo')}
      options={staffChoices()}
      ofPeople
      madeFrom={staff}
      valueLabel={props.field.value && staffName(props.field.value)}
      {...typedId(
        lang('No matching officer - enter a User ID directly', 'Hakuna afisa - andika User ID moja kwa moja'),
      )}
      {...props}
    />
  );
}

export function groupOption({ groupId, groupName, groupNumber, memberCount, status }: Group): Option {
  // Only an undefined count is left out, so a group of 0 still states its size.
  const size = memberCount !== undefined && lang(counted(memberCount, 'member'), `wanachama ${memberCount}`);
  return {
    value: groupId,
    label: groupName || groupNumber || groupId,
    sub: dotted(groupNumber, size, statusLook(status).label),
  };
}

/**
 * The shown value is the bare group id unless the caller gives a `valueLabel`, and a `create`
 * comes from the caller too.
 */
export function GroupField(props: RecordFieldProps<Option>) {
  return (
    <PickerField
      options={groups.data?.map(groupOption)}
      ofPeople
      madeFrom={groups}
      valueLabel={props.field.value}
      noMatch={lang('No matching group', 'Hakuna kikundi')}
      createLabel={() => lang('+ New group', '+ Kikundi kipya')}
      createsUnnamed
      {...props}
    />
  );
}
