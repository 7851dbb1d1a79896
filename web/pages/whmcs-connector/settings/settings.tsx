/*
 * Draws the connector's settings screen with four tabs: the connection form, a permission check,
 * the migration settings and the inbound events. One signal holds the name of the open tab, and
 * only that tab's content is rendered. The saved connection comes from the shared connectionStatus
 * resource, which feeds both the line under the title and the form. The remaining functions turn
 * capability, event and connection records into wording and badge tones.
 */
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { Capability, Connection, InboundEvent } from '#contract/hosting/records.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh, useResource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { connectionStatus, connector } from '../frame/connector.ts';
import { MigrationSettings } from '../migrations/destination.tsx';
import { ConnectionForm } from './connection-form.tsx';
import { testConnection } from './test-connection.ts';

/**
 * Created once for the module, so the list is not made anew each time the events tab is opened.
 */
const events = connector.list('GET /whmcs-connector/events', 'events');

/**
 * An unknown status gets a badge without a tone, since a check that could not run does not prove
 * that a permission is missing. A status other than these two counts as missing, in the danger
 * tone for a required action and in the warning tone for an optional one.
 */
function permissionLook({ status, required }: Capability): BadgeLook {
  if (status === 'allowed') return { label: lang('Allowed', 'Inaruhusiwa'), tone: 'success' };
  return status === 'unknown'
    ? { label: lang('Could not check', 'Haikukaguliwa') }
    : { label: lang('Missing', 'Inakosekana'), tone: required ? 'danger' : 'warning' };
}

/**
 * Words the whole report in one sentence, and ok decides which list is named. With ok true and
 * missingOptional holding A and B, names is "A, B" and the text says that these two are not
 * granted. With ok true and nothing missing, names is empty and the number of checked actions is
 * given instead.
 */
function permissionSummary({
  ok,
  capabilities = [],
  missingRequired = [],
  missingOptional = [],
}: ReplyOf<'GET /whmcs-connector/capabilities'>): string {
  const names = (ok ? missingOptional : missingRequired).join(', ');
  if (!ok)
    return lang(
      `${missingRequired.length} required action(s) missing: ${names}. Add them in WHMCS → Configuration → API Credentials → edit the role used by this credential.`,
      `Vitendo vya lazima vinavyokosekana: ${names}. Viongeze kwenye WHMCS → Configuration → API Credentials.`,
    );
  return names
    ? lang(
        `All required actions permitted. Optional actions not granted: ${names} — add them in the WHMCS API Role to unlock those features.`,
        `Vitendo vyote vya lazima vinaruhusiwa. Visivyo vya lazima vinavyokosekana: ${names}.`,
      )
    : lang(
        `All ${capabilities.length} actions permitted. Client creation, order placement, and invoice mirroring are all cleared to run.`,
        `Vitendo vyote ${capabilities.length} vinaruhusiwa.`,
      );
}

function Permissions() {
  // Runs only once this tab is rendered, so the probe, which takes some seconds, is not sent for a
  // user who never opens it.
  const report = useResource(() => worded(connector.call('GET /whmcs-connector/capabilities')));
  return (
    <Loaded
      resource={report}
      loading={
        <p role="status">
          {lang(
            'Probing WHMCS API actions… this takes a few seconds.',
            'Inakagua vitendo vya API ya WHMCS… inachukua sekunde chache.',
          )}
        </p>
      }
      failed={lang('Permission check failed', 'Imeshindwa kukagua ruhusa')}
    >
      {(loaded) => (
        <>
          <Notice tone={loaded.ok ? 'success' : 'warning'}>{permissionSummary(loaded)}</Notice>
          <RecordList<Capability>
            source={loaded.capabilities ?? []}
            rowKey={({ action }) => action}
            search={false}
            empty={lang('No actions returned.', 'Hakuna vitendo.')}
            columns={[
              textColumn(lang('Action', 'Kitendo'), (row) => row.action, {
                strong: true,
                detail: (row) => row.message,
              }),
              textColumn(lang('Used for', 'Matumizi'), (row) => row.feature),
              textColumn(WORDS.type(), (row) =>
                row.required ? lang('Required', 'Lazima') : lang('Optional', 'Si lazima'),
              ),
              badgeColumn(WORDS.status(), permissionLook),
            ]}
          />
        </>
      )}
    </Loaded>
  );
}

/** What the installed hook file reports. */
const eventTypes = vocabulary({
  InvoiceCreated: ['Invoice created', 'Ankara imetolewa'],
  AddInvoicePayment: ['Payment recorded', 'Malipo yamerekodiwa'],
  InvoicePaid: ['Invoice paid', 'Ankara imelipwa', 'success'],
  InvoiceCancelled: ['Invoice cancelled', 'Ankara imeghairiwa'],
  AcceptOrder: ['Order accepted', 'Oda imekubaliwa'],
  AfterModuleCreate: ['Service set up', 'Huduma imeandaliwa'],
  AfterModuleSuspend: ['Service suspended', 'Huduma imesimamishwa'],
  AfterModuleUnsuspend: ['Service restored', 'Huduma imerejeshwa'],
  AfterModuleTerminate: ['Service terminated', 'Huduma imesitishwa'],
});

/**
 * Describes an event by its first two filled values, in the order customer name, payment URL,
 * status, amount. An event with a name, a status and an amount but no URL shows the name and the
 * status, and the amount is cut off. With nothing filled, the join is empty and the general text
 * takes over.
 */
function previewOf({ payload = {} }: InboundEvent): string {
  // A missing or empty status passes through unchanged and is removed by the filter below, so
  // statusLook is asked only about real values.
  const status = payload.status && statusLook(String(payload.status)).label;
  // A plain truthiness test would also remove an amount of 0, so only null, undefined and the
  // empty string are dropped.
  const filled = [payload.customerName, payload.paymentUrl, status, payload.amount].filter(
    (value) => value != null && value !== '',
  );
  return filled.slice(0, 2).join(' • ') || lang('Payload stored', 'Data imehifadhiwa');
}

/**
 * The heading is false while the list is absent or empty, so a count of 0 is never shown. The
 * reference column takes the first number present, with the invoice before the order and the
 * service, so an event that carries both an invoice and an order is listed under its invoice.
 */
function Events() {
  useFresh(events);
  return (
    <RecordList<InboundEvent>
      source={events}
      heading={
        Boolean(events.data?.length) &&
        `${lang('Recent inbound WHMCS events', 'Matukio ya karibuni kutoka WHMCS')}: ${events.data?.length}`
      }
      rowKey={({ eventId }) => eventId}
      empty={lang('No inbound WHMCS events recorded yet.', 'Bado hakuna matukio kutoka WHMCS.')}
      columns={[
        dateColumn(WORDS.date(), (event) => event.occurredAt, { withTime: true }),
        badgeColumn(WORDS.type(), ({ eventType }) => eventTypes.look(eventType || 'event')),
        textColumn(
          WORDS.reference(),
          ({ payload = {} }) =>
            payload.whmcsInvoiceId ?? payload.invoiceId ?? payload.orderId ?? payload.serviceId ?? payload.templateName,
        ),
        textColumn(WORDS.description(), previewOf),
      ]}
    />
  );
}

/**
 * In lower case because standingOf puts these words at the end of a line, after the time of the
 * sync.
 */
const syncOutcomes = vocabulary({
  completed: ['completed', 'umekamilika'],
  failed: ['failed', 'umeshindwa'],
  unknown: ['unknown', 'haijulikani'],
});

/**
 * Sums up the connection in one line. Without a connection it says that configuration is awaited.
 * The sync status is read only when there is a sync time, so a connection without a time shows
 * that no sync is recorded, whatever its status says. A time without a status is worded as
 * unknown.
 */
function standingOf(connection: Connection | undefined): string {
  if (!connection) return lang('Waiting for configuration', 'Inasubiri usanidi');
  const { lastSyncAt, lastSyncStatus } = connection;
  const mode = lang('WHMCS controls automation', 'WHMCS inaendesha kazi za kiotomatiki');
  return lastSyncAt
    ? dotted(
        mode,
        `${lang('Last sync', 'Usawazishaji wa mwisho')} ${formatDateTime(lastSyncAt)}`,
        syncOutcomes.label(lastSyncStatus || 'unknown'),
      )
    : dotted(mode, lang('No sync recorded', 'Haijasawazishwa'));
}

export function View() {
  // Belongs to this mounted screen, so each opening starts at the connection tab. The names used
  // in the tab options and in the conditions at the end must agree, or a chosen tab would show
  // nothing below the bar.
  const shown = useSignal('connection');
  // Quietly, since a form may be half-filled by the time that this read fails.
  useEffect(() => void connectionStatus.reload({ quietly: true }), []);
  // The description waits for connectionStatus to have data. Otherwise standingOf would receive no
  // connection and announce missing configuration while the read is still under way. A tab change
  // first asks mayLeaveForms and is dropped when the answer is falsy, because switching takes the
  // form on the current tab off the screen.
  return (
    <Screen
      id="tab-settings"
      title={WORDS.settings()}
      description={connectionStatus.data && standingOf(connectionStatus.data.connection)}
      moreActions={[{ label: lang('Test connection', 'Jaribu muunganisho'), run: testConnection }]}
    >
      <Tabs
        label={WORDS.settings()}
        value={shown.value}
        onChange={async (name) => (await mayLeaveForms()) && (shown.value = name)}
        options={[
          { value: 'connection', label: lang('Connection', 'Muunganisho') },
          { value: 'permissions', label: lang('Check Permissions', 'Kagua Ruhusa') },
          { value: 'migrations', label: lang('Migrations', 'Uhamishaji') },
          { value: 'events', label: lang('Inbound events', 'Matukio') },
        ]}
      />
      {shown.value === 'connection' && (
        <Loaded resource={connectionStatus}>{({ connection }) => <ConnectionForm saved={connection} />}</Loaded>
      )}
      {shown.value === 'permissions' && <Permissions />}
      {shown.value === 'migrations' && <MigrationSettings />}
      {shown.value === 'events' && <Events />}
    </Screen>
  );
}
