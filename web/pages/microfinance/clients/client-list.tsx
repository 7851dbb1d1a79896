/*
 * Shows the list of clients with search, a status filter, and actions for the page and for each
 * row. Rows come from the shared `clients` resource. The profile, the form and the registration
 * link live in modules imported when the user asks for them, so the list opens without loading
 * them. Clicking a row and choosing the full profile action take the same path through
 * `openProfile`.
 */
import { Link } from 'lucide-preact';
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { statusLook, statusOptions } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, numberColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { clients } from '../lending-data.ts';
import { staffName } from '../names.ts';
import { clientActions, kycAction } from './client-actions.ts';

async function openProfile({ clientId }: Client) {
  // If `forDialog` answers nothing, no profile opens. `void` drops the dialog's own result, so
  // this resolves once the profile is opened, not when it is closed.
  void (await forDialog(import('./profile/client-profile.tsx')))?.viewClientFullProfile(clientId);
}

/**
 * The search texts hold the phone number twice: as stored, and with a leading 255 turned into 0. A
 * number stored as 2557… is therefore also found by typing 07…. Both the plain first and last name
 * and the display name are searched, as the two may differ.
 */
export function View() {
  useFresh(clients);
  return (
    <Screen
      title={lang('Clients (KYC)', 'Wateja (KYC)')}
      moreActions={[
        {
          label: lang('Copy registration link', 'Nakili kiungo cha usajili'),
          icon: Link,
          run: async () => (await import('./portal-access.tsx')).copyClientRegistrationLink(),
        },
      ]}
      mainAction={
        mfCan('manage_clients') && {
          label: lang('New client', 'Mteja mpya'),
          // `void` lets the action finish as soon as the form has been asked for, instead of
          // staying pending while the user fills it in.
          run: async () => void (await import('./client-form.tsx')).newClient(),
        }
      }
    >
      <RecordList<Client>
        source={clients}
        rowKey={(client) => client.clientId}
        search={lang('Name, phone or ID', 'Jina, simu au kitambulisho')}
        searchText={(client) => [
          `${client.firstName} ${client.lastName}`,
          clientDisplayName(client),
          client.clientNumber,
          client.phoneNumber,
          client.phoneNumber?.replace(/^255/, '0'),
          client.nationalId,
        ]}
        filters={[statusFilter(statusOptions(['pending_kyc', 'active', 'blacklisted', 'dormant', 'closed']))]}
        empty={lang(
          'No clients yet. Register your first borrower.',
          'Bado hakuna wateja. Sajili mkopaji wako wa kwanza.',
        )}
        columns={[
          textColumn<Client>(lang('Client', 'Mteja'), clientDisplayName, {
            strong: true,
            detail: (client) => client.clientNumber,
          }),
          phoneColumn((client) => client.phoneNumber, { phone: 'double' }),
          textColumn(lang('Lives in', 'Anaishi'), (client) => client.ward || client.district || client.region, {
            // The region is added just when a ward is the main text. Without a ward the column
            // falls back to district, then region, and a second line could repeat the region.
            detail: (client) => client.ward && client.region,
            phone: 'hidden',
          }),
          textColumn(lang('Loan officer', 'Afisa mikopo'), (client) => staffName(client.loanOfficerUserId), {
            phone: 'hidden',
          }),
          numberColumn(lang('Active loans', 'Mikopo hai'), (client) => client.activeLoansCount, {
            // The number counts active loans, but its colour speaks of arrears: three active loans
            // with one in arrears show 3 in the danger tone. A missing or zero count gives no
            // tone.
            tone: (client) => Boolean(client.arrearsCount) && 'danger',
          }),
          badgeColumn(WORDS.status(), (client) => statusLook(client.status)),
        ]}
        onRowClick={openProfile}
        rowActions={(client) => [
          kycAction(client),
          { label: lang('Full profile', 'Wasifu kamili'), run: () => openProfile(client) },
          ...clientActions(client),
        ]}
      />
    </Screen>
  );
}
