/*
 * Opens a drawer for one client and turns the client record into its header, summary, actions and
 * tabs. The drawer reads the client together with its logins, then hands the reply to describe,
 * which builds everything shown from that one object. Invoices are the exception: when the reply
 * carries none, the tab content makes its own read. Edits, password changes and removals open
 * dialogs from other modules, and a completed removal closes the drawer.
 */
import type { Id } from '#contract/hosting/billing.ts';
import { type ClientDetail, type ClientDetails, fullName } from '#contract/hosting/records.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { connector } from '../frame/connector.ts';
import { openHandover } from '../handover/handover-dialog.tsx';
import { openDeleteClientModal } from '../removal/delete-dialog.tsx';
import { openPurgeClientModal } from '../removal/purge-dialog.tsx';
import { openEditClientModal, openPasswordModal } from './client-forms.tsx';
import { Domains, Invoices, Logins, Services } from './client-lists.tsx';
import { readClientWithLogins } from './client-reads.ts';
import { clientSettings } from './client-settings.ts';

/**
 * Upper limit asked for when the invoice tab makes its own read.
 */
const INVOICES_READ = 200;

/**
 * A setting gets a chip when its key is present in the reply, whatever its value. A key holding
 * false shows OFF, while a missing key shows no chip, so an unreported setting is not passed off
 * as switched off.
 */
function Details({ settings = {}, ...details }: ClientDetails) {
  const chips = clientSettings.values
    .filter((key) => key in settings)
    .map((key) => (
      <Badge key={key} tone={settings[key] ? 'success' : 'neutral'}>
        {clientSettings.label(key)}: {settings[key] ? lang('ON', 'IMEWASHWA') : lang('OFF', 'IMEZIMWA')}
      </Badge>
    ));
  // Notes and settings turn into false when there is nothing to show. Boolean() is needed for the
  // notes, since an empty string would otherwise land in the array itself.
  return (
    <Facts
      facts={[
        { label: WORDS.email(), value: details.email },
        { label: WORDS.phone(), value: formatPhone(details.phonenumber) },
        { label: WORDS.address(), value: dotted(details.address1, details.city, details.countrycode) },
        { label: 'TIN', value: details.tin },
        Boolean(details.notes) && { label: WORDS.notes(), value: details.notes, wide: true },
        chips.length > 0 && { label: WORDS.settings(), value: <Row>{chips}</Row>, wide: true },
      ]}
    />
  );
}

/**
 * Makes its request when mounted, so it is used just for clients whose own reply came without
 * invoices.
 */
function InvoiceHistory({ clientId }: { clientId: string }) {
  const history = connector.useResource('GET /whmcs-connector/clients/:clientId/invoices', {
    params: { clientId },
    query: { limit: INVOICES_READ },
  });
  // The reply is spread straight into Invoices, so its key names must stay equal to that
  // component's props.
  return (
    <Loaded resource={history} failed={lang('Could not load invoices', 'Imeshindwa kupakia ankara')}>
      {(reply) => <Invoices {...reply} />}
    </Loaded>
  );
}

/**
 * Builds the drawer's content from one reply and makes no request itself. The two removal actions
 * receive close through closeIfGone, so the drawer does not stay open on a client that has just
 * been removed.
 */
function describe(clientId: string, client: ClientDetail, close: () => void): RecordLook {
  // Details, services and domains get empty defaults, but invoices and users stay undefined when
  // absent because absence has a meaning here. Missing invoices lead to a separate read, while an
  // empty array is truthy and shows an empty list with a count of 0. Missing users drop the logins
  // tab altogether.
  const { details = {}, services = [], domains = [], invoices, invoiceTotals, users } = client;
  // A client without a first or last name is called by number, such as "#42", in the header and in
  // the dialogs that take this name.
  const name = fullName({ firstName: details.firstname, lastName: details.lastname }) || `#${clientId}`;
  // Closes after the removal promise resolves to something truthy; a falsy result leaves the
  // drawer open.
  const closeIfGone = async (removal: Promise<unknown>) => (await removal) && close();
  return {
    name,
    description: dotted(`${lang('Client', 'Mteja')} #${clientId}`, details.companyname),
    badge: statusLook(details.status),
    summary: <Details {...details} />,
    actions: [
      { label: WORDS.edit(), run: () => void openEditClientModal(clientId, details) },
      {
        label: lang('Hosting handover', 'Makabidhiano ya hosting'),
        // Passes on the services already read, so the handover starts from the same list as the
        // services tab.
        run: () => void openHandover({ clientId, email: details.email, services }),
      },
      { label: lang('Change password', 'Badilisha nenosiri'), run: () => void openPasswordModal(clientId, name) },
      {
        label: lang('Purge client', 'Ondoa kila kitu'),
        danger: true,
        run: () => void closeIfGone(openPurgeClientModal(clientId, name)),
      },
      {
        label: lang('Delete client', 'Futa mteja'),
        danger: true,
        run: () => void closeIfGone(openDeleteClientModal(clientId, name)),
      },
    ],
    tabs: [
      {
        id: 'services',
        label: lang('Services', 'Huduma'),
        count: services.length,
        content: (
          <Services
            services={services}
            clientId={clientId}
            phone={details.phonenumber}
            currency={invoiceTotals?.currencyCode}
          />
        ),
      },
      { id: 'domains', label: lang('Domains', 'Vikoa'), count: domains.length, content: <Domains domains={domains} /> },
      {
        id: 'invoices',
        label: lang('Invoices', 'Ankara'),
        count: invoices?.length,
        content: invoices ? (
          <Invoices invoices={invoices} totals={invoiceTotals} />
        ) : (
          <InvoiceHistory clientId={clientId} />
        ),
      },
      users && {
        id: 'logins',
        label: lang('Logins', 'Akaunti'),
        count: users.length,
        content: <Logins clientId={clientId} users={users} />,
      },
    ],
  };
}

/**
 * The client id is the resource's dependency, so a different id leads to a new read. The id also
 * serves as the title and error wording while there is no record to take a name from.
 */
function ClientDrawer({ clientId, tab, close }: { clientId: string; tab?: string; close: () => void }) {
  const client = useResource(() => readClientWithLogins(clientId), [clientId]);
  useFollow(client, '/whmcs-connector');
  return (
    <RecordDrawer
      id="clientDetailModal"
      source={client}
      tab={tab}
      kind={`${lang('Client', 'Mteja')} #${clientId}`}
      failed={lang(`Could not load client #${clientId}`, `Imeshindwa kupakia mteja #${clientId}`)}
      describe={(detail) => describe(clientId, detail, close)}
    />
  );
}

/**
 * The id is turned into a string because the drawer and the request paths work with strings. The
 * focus value must equal a tab id in describe, which is why it is typed as 'invoices'.
 */
export const showClient = (id: Id, focus?: 'invoices') =>
  openDialog((close) => <ClientDrawer clientId={String(id)} tab={focus} close={close} />);
