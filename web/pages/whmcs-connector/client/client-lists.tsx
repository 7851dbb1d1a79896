/*
 * Renders the tables inside the client drawer: services, domains, invoices and logins. The tables
 * get their rows from the caller and read nothing themselves; their row actions open dialogs or
 * send commands. Marking an invoice paid and detaching a login are carried out here, both through
 * act with a question first, while the other commands come from neighbouring modules. The one
 * piece of shared state is the set of invoices just paid, which guards against recording a payment
 * twice.
 */
import { hasStatus, type Id } from '#contract/hosting/billing.ts';
import {
  type ClientInvoice,
  type ClientLogin,
  fullName,
  type HostingDomain,
  type HostingService,
  type InvoiceTotals,
} from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { act } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { domainLabel, nextDueLabel } from '../frame/fields.tsx';
import {
  domainName,
  isLive,
  numberOrNull,
  realDay,
  serviceIdOf,
  serviceName,
  serviceStatusOf,
} from '../frame/rules.ts';
import { cancelInvoice } from '../invoices/invoice-actions.ts';
import { domainActions, serviceAction, type ServiceCommand, serviceCommands } from '../services/commands.ts';
import { openDomainModal } from '../services/domain-dialog.tsx';
import { openMailboxModal } from '../services/mailbox-dialog.tsx';
import { openPackageModal, openRepriceModal } from '../services/package-dialogs.tsx';
import { openServiceModal } from '../services/service-dialog.tsx';

/**
 * Commands offered for a service, keyed by the lowercase status. A status without an entry, such
 * as pending, offers none of them.
 */
const COMMANDS_BY_STATUS: Partial<Record<string, ServiceCommand[]>> = {
  active: ['suspend', 'terminate'],
  suspended: ['unsuspend', 'terminate'],
};

/**
 * The currency comes from the client's invoice totals and applies to the whole table, so it may be
 * undefined when the client reply had no totals.
 */
export function Services({
  services,
  clientId,
  phone,
  currency,
}: {
  services: HostingService[];
  clientId: string;
  phone?: string;
  currency?: string;
}) {
  // Mailboxes and package changes are offered for live services, while opening and repricing have
  // no such condition. For a suspended service the status commands are unsuspend and terminate,
  // with terminate marked as dangerous.
  return (
    <RecordList<HostingService>
      source={services}
      rowKey={serviceIdOf}
      search={false}
      empty={lang('This client has no services.', 'Mteja huyu hana huduma.')}
      columns={[
        textColumn(lang('Service', 'Huduma'), serviceName, {
          strong: true,
          // The service number is shown under the name, which tells apart two services with the
          // same package.
          detail: (service) => dotted(`#${serviceIdOf(service)}`, service.domain),
        }),
        amountColumn(WORDS.price(), (service) => numberOrNull(service.recurringamount), { currency: () => currency }),
        dateColumn(nextDueLabel(), (service) => realDay(service.nextduedate)),
        badgeColumn(WORDS.status(), (service) => statusLook(serviceStatusOf(service))),
      ]}
      rowActions={(service) => [
        { label: WORDS.open(), run: () => void openServiceModal(serviceIdOf(service)) },
        isLive(service) && {
          label: lang('Mailboxes', 'Masanduku ya barua'),
          // Hands over the client's id and phone as well, since the service row alone is not
          // relied on for them.
          run: () => void openMailboxModal({ service, clientId, phone }),
        },
        isLive(service) && {
          label: lang('Change package', 'Badilisha kifurushi'),
          // The same currency as in the price column goes to the dialog, so both show amounts
          // alike.
          run: () => void openPackageModal(service, currency),
        },
        { label: lang('Reprice', 'Badilisha bei'), run: () => void openRepriceModal(service, currency) },
        ...(COMMANDS_BY_STATUS[serviceStatusOf(service)] ?? []).map((command) => ({
          label: serviceCommands.label(command),
          danger: command === 'terminate',
          // Returns what serviceAction gives, unlike the dialog actions above, whose promises are
          // discarded with void.
          run: () => serviceAction(serviceIdOf(service), command),
        })),
      ]}
    />
  );
}

/**
 * Opening takes the id as a string, while domainActions gets it as stored. The actions it returns
 * are appended after Open.
 */
export function Domains({ domains }: { domains: HostingDomain[] }) {
  return (
    <RecordList<HostingDomain>
      source={domains}
      rowKey={({ id }) => String(id)}
      search={false}
      empty={lang('This client has no domains in WHMCS', 'Mteja huyu hana vikoa WHMCS')}
      columns={[
        textColumn(domainLabel(), domainName, {
          strong: true,
          detail: ({ id, registrar }) => dotted(`#${id}`, registrar),
        }),
        dateColumn(lang('Expiry date', 'Tarehe ya kuisha'), (domain) => realDay(domain.expirydate)),
        badgeColumn(WORDS.status(), ({ status }) => statusLook(status)),
      ]}
      rowActions={({ id }) => [
        { label: WORDS.open(), run: () => void openDomainModal(String(id)) },
        ...domainActions(id),
      ]}
    />
  );
}

/** Shown as unpaid until the list is read again. */
const justPaid = new WeakSet<ClientInvoice>();

/**
 * Records a payment for the full open balance after a confirmation. Since the row can still offer
 * the action after a payment, justPaid stops a second one. The set goes by object identity, so it
 * covers this very row object; an invoice object from a later read is not in it and is judged by
 * its new status.
 */
async function markClientInvoicePaid(invoice: ClientInvoice) {
  if (justPaid.has(invoice)) return;
  const { whmcsInvoiceId: id, balance, currencyCode } = invoice;
  // The confirmation shows the same balance that is sent below, so the user agrees to the exact
  // amount recorded.
  const sum = formatMoney(balance, currencyCode);
  const paid = await act({
    key: `invoice:paid:${id}`,
    ask: {
      title: lang(`Mark invoice #${id} as paid?`, `Weka ankara #${id} kuwa imelipwa?`),
      message: lang(
        `Records a ${sum} payment against this invoice in WHMCS.`,
        `Inarekodi malipo ya ${sum} kwa ankara hii WHMCS.`,
      ),
      detail: lang(
        'Only do this once the money has actually arrived — WHMCS will treat the invoice as settled and stop chasing it.',
        'Fanya hivi pesa ikishafika tu — WHMCS itaacha kuidai ankara.',
      ),
      okText: lang('Record payment', 'Rekodi malipo'),
    },
    running: lang(`Recording payment on invoice #${id}…`, `Inarekodi malipo ya ankara #${id}…`),
    // Sends the balance and not the total: an invoice of 100000 with 40000 still open records
    // 40000.
    request: () =>
      connector.call('POST /whmcs-connector/invoices/mark-paid', { body: { whmcsInvoiceId: id, amount: balance } }),
    done: () => lang(`Invoice #${id} marked paid.`, `Ankara #${id} imelipwa.`),
    failed: lang(`Could not mark invoice #${id} paid`, `Imeshindwa kurekodi malipo ya ankara #${id}`),
  });
  // Added after a truthy result, so a payment that did not go through can be tried again. Being a
  // WeakSet, it does not keep old invoice rows in memory.
  if (paid) justPaid.add(invoice);
}

/**
 * Serves both the invoices in the client reply and the separately read history. Without totals the
 * summary is left out, and missing invoices count as an empty list. Currency is taken from the
 * single invoice for table amounts, but from the totals for the summary. Paying and cancelling are
 * offered for unpaid and overdue invoices; any other status gets an empty action list.
 */
export function Invoices({ invoices = [], totals }: { invoices?: ClientInvoice[]; totals?: InvoiceTotals }) {
  const currency = (invoice: ClientInvoice) => invoice.currencyCode;
  return (
    <>
      {totals && (
        <Facts
          facts={[
            { label: lang('Invoiced', 'Jumla ya ankara'), value: formatMoney(totals.invoiced, totals.currencyCode) },
            {
              label: lang('Outstanding', 'Deni'),
              value: formatMoney(totals.outstanding, totals.currencyCode),
              strong: true,
            },
          ]}
        />
      )}
      <RecordList<ClientInvoice>
        source={invoices}
        rowKey={(invoice) => String(invoice.whmcsInvoiceId)}
        search={false}
        empty={lang('This client has no invoices.', 'Mteja huyu hana ankara.')}
        columns={[
          textColumn(WORDS.invoice(), (invoice) => `#${invoice.whmcsInvoiceId}`, { strong: true }),
          dateColumn(lang('Due', 'Mwisho wa kulipa'), (invoice) => realDay(invoice.dueDate)),
          amountColumn(WORDS.total(), (invoice) => invoice.total, { currency }),
          amountColumn(WORDS.balance(), (invoice) => invoice.balance, { currency }),
          badgeColumn(WORDS.status(), ({ status }) => statusLook(status)),
        ]}
        rowActions={(invoice) =>
          hasStatus(invoice, 'unpaid', 'overdue')
            ? [
                { label: lang('Mark paid', 'Imelipwa'), run: () => markClientInvoicePaid(invoice) },
                {
                  label: lang('Cancel invoice', 'Ghairi ankara'),
                  danger: true,
                  // Goes by id through the shared invoice action, so this row adds no confirmation
                  // of its own.
                  run: () => cancelInvoice(invoice.whmcsInvoiceId),
                },
              ]
            : []
        }
      />
    </>
  );
}

/**
 * Removes the link between a login and this client and leaves the login in place, which the
 * question and the success text both say. The key contains both ids because the same login number
 * can appear under more than one client.
 */
function unlinkClientUser(clientId: string, userId: Id) {
  return act({
    key: `user:unlink:${clientId}:${userId}`,
    ask: {
      title: lang(`Detach login #${userId}?`, `Tenganisha akaunti #${userId}?`),
      message: lang(
        `The login stops being able to manage client #${clientId}.`,
        `Akaunti hii haitamsimamia tena mteja #${clientId}.`,
      ),
      detail: lang(
        'The login itself is NOT deleted — WHMCS has no API for that. Remove it from the WHMCS admin Users screen if it should go entirely.',
        'Akaunti yenyewe HAIFUTWI. Ifute kwenye ukurasa wa Users wa WHMCS ikihitajika.',
      ),
      okText: lang('Detach login', 'Tenganisha akaunti'),
      danger: true,
    },
    running: lang(`Detaching login #${userId} from client #${clientId}…`, `Inatenganisha akaunti #${userId}…`),
    // Path parameters are strings, so the numeric or string id is converted here.
    request: () =>
      connector.call('DELETE /whmcs-connector/clients/:clientId/users/:userId', {
        params: { clientId, userId: String(userId) },
      }),
    // Repeats that the login still exists, so nobody takes the detach for a deletion.
    done: () =>
      lang(
        `Login #${userId} detached from client #${clientId}. The login still exists in WHMCS.`,
        `Akaunti #${userId} imetenganishwa na mteja #${clientId}. Bado ipo WHMCS.`,
      ),
    failed: lang(`Could not detach login #${userId}`, `Imeshindwa kutenganisha akaunti #${userId}`),
  });
}

/**
 * A login is named by its full name, then its email, then its number, so a row is never without a
 * title. The email column is hidden on phones to save width. The client id comes from the drawer,
 * as the login rows are not read for it.
 */
export function Logins({ clientId, users }: { clientId: string; users: ClientLogin[] }) {
  return (
    <RecordList<ClientLogin>
      source={users}
      rowKey={({ userId }) => String(userId)}
      search={false}
      empty={lang('No logins attached to this client.', 'Mteja huyu hana akaunti za kuingia.')}
      columns={[
        textColumn(WORDS.name(), (user) => fullName(user) || user.email || `#${user.userId}`, {
          strong: true,
          detail: ({ userId }) => `#${userId}`,
        }),
        textColumn(WORDS.email(), (user) => user.email, { phone: 'hidden' }),
        badgeColumn(WORDS.type(), ({ isOwner }) =>
          isOwner ? { label: lang('Owner', 'Mmiliki'), tone: 'success' } : { label: lang('User', 'Mtumiaji') },
        ),
      ]}
      rowActions={({ userId }) => [
        {
          label: lang('Detach', 'Tenganisha'),
          hint: lang(
            'Detach this login from the client. The login itself survives — WHMCS has no API to delete it.',
            'Tenganisha akaunti hii na mteja. Akaunti yenyewe inabaki — WHMCS haina API ya kuifuta.',
          ),
          danger: true,
          // Offered for owners as well as plain users; the row's type badge is the cue to which
          // one is being detached.
          run: () => unlinkClientUser(clientId, userId),
        },
      ]}
    />
  );
}
