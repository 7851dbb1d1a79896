import { signal, useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { addDays, today } from '#contract/calendar-day.ts';
import type { HostingClientState, Roster } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { NO_REPLY, succeed } from '#core/requests/request.ts';
import { createBackgroundResource } from '#core/requests/resource.ts';
import { usePolling } from '#core/time/polling.ts';
import { timeAgo } from '#core/time/time-ago.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import type { ListFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { ActiveFilters } from '../frame/active-filters.tsx';
import { ageingOptions, dueFilters, isDueBetween, minimumLabel } from '../frame/ageing.ts';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import { refreshAction } from '../frame/connector.ts';
import { openNewClientForm, openPurgeDormantModal, showClient } from '../frame/openers.ts';
import { clientSearchText, roster, rosterQuery } from './roster.ts';
import { WhmcsSearch } from './whmcs-search.tsx';
import './client-list.css';

/** The rows stand before the fields of forms have come. */
const fieldsCode = createBackgroundResource(() => import('./owed-fields.tsx').then(succeed, () => NO_REPLY));

const CONTACT_POLL_MAX = 12;
const CONTACT_POLL_MS = 8000;

const clients = partOf(roster, (reply) => reply.clients);
const texts = {
  query: rosterQuery,
  dueFrom: signal(''),
  dueTo: signal(''),
  account: signal(''),
  billing: signal(''),
  ageing: signal(''),
};
const minOwed = signal<number | null>(null);
/** Two of the figures show the same clients, and only the pressed one is marked. */
const isOwedPressed = signal(false);

function resetClientFilters(): void {
  for (const text of Object.values(texts)) text.value = '';
  minOwed.value = null;
  isOwedPressed.value = false;
}

function passesControls({ outstanding, unpaidCount, maxDaysOverdue = 0 }: HostingClientState): boolean {
  const [from, to] = [texts.dueFrom.value, texts.dueTo.value];
  const oldestDueDay = (from || to) && unpaidCount ? addDays(today(), -maxDaysOverdue) : '';
  return (outstanding ?? 0) >= (minOwed.value ?? 0) && isDueBetween(oldestDueDay, from, to);
}

const accounts = vocabulary({
  active: ['Active', 'Hai'],
  inactive: ['Inactive', 'Si hai'],
  closed: ['Closed', 'Imefungwa'],
});
const billings = vocabulary({
  unpaid: ['With unpaid', 'Wenye madeni'],
  overdue: ['Overdue', 'Waliochelewa'],
  clear: ['Nothing owing', 'Wasiodaiwa'],
});

const clientFilters = (buckets?: Partial<Record<string, number>>): ListFilter<HostingClientState>[] => [
  {
    label: WORDS.account(),
    all: lang('All accounts', 'Akaunti zote'),
    chosen: texts.account,
    value: ({ status }) => status?.toLowerCase(),
    options: accounts.options(),
  },
  {
    label: lang('Billing', 'Malipo'),
    all: lang('Any billing', 'Malipo yoyote'),
    chosen: texts.billing,
    options: billings.options(),
    matches: (client, choice) =>
      choice === 'overdue' ? Boolean(client.maxDaysOverdue) : Boolean(client.unpaidCount) === (choice === 'unpaid'),
  },
  {
    label: lang('Ageing', 'Umri wa deni'),
    all: lang('Ageing…', 'Umri wa deni…'),
    chosen: texts.ageing,
    options: ageingOptions(buckets),
    value: ({ bucket }) => bucket,
  },
];

/** By the words of the list's own controls. */
function activeFilters() {
  const chosen = clientFilters().flatMap(({ label, options, chosen }) => {
    const value = options.find((option) => option.value === chosen?.value)?.label;
    return chosen ? [{ label, value, remove: () => (chosen.value = '') }] : [];
  });
  return [
    ...dueFilters(texts.dueFrom, texts.dueTo),
    {
      label: minimumLabel(),
      value: minOwed.value ? formatMoney(minOwed.value) : undefined,
      remove: () => (minOwed.value = null),
    },
    ...chosen,
  ];
}

/** A computer has no dialer, so there the number is copied. */
async function onPhoneClick(event: Event, number: string) {
  event.stopPropagation();
  if (matchMedia('(pointer: coarse)').matches) return;
  event.preventDefault();
  if (await writeClipboard(number))
    toast(
      lang(
        `${number} copied — this machine has no dialer to hand it to`,
        `${number} imenakiliwa — kifaa hiki hakipigi simu`,
      ),
    );
  else toast(lang(`Could not copy ${number}`, `Imeshindwa kunakili ${number}`), 'error');
}

function showBilling(billing: string, { isOwed = false } = {}): void {
  isOwedPressed.value = isOwed;
  texts.billing.value = billing;
  texts.ageing.value = '';
}

function Chips({ summary }: Pick<Roster, 'summary'>) {
  if (!summary) return null;
  const showsUnpaid = texts.billing.value === 'unpaid';
  return (
    <KpiStrip compact>
      <KpiCard
        label={lang('All clients', 'Wateja wote')}
        value={formatNumber(summary.clients)}
        selected={!texts.billing.value && !texts.ageing.value}
        onClick={() => showBilling('')}
      />
      <KpiCard
        label={billings.label('unpaid')}
        value={formatNumber(summary.withUnpaid)}
        tone="warning"
        selected={showsUnpaid && !isOwedPressed.value}
        onClick={() => showBilling('unpaid')}
      />
      <KpiCard
        label={lang('Outstanding', 'Deni')}
        value={formatMoney(summary.outstanding)}
        tone="danger"
        selected={showsUnpaid && isOwedPressed.value}
        onClick={() => showBilling('unpaid', { isOwed: true })}
      />
    </KpiStrip>
  );
}

/** Answers what starts another run of polls, for whoever asks for the roster by hand. */
function useContactPolling(isPending: boolean) {
  const polls = useSignal(0);
  const restart = () => (polls.value = 0);
  useEffect(() => {
    if (!isPending) restart();
  }, [isPending]);
  usePolling(
    async () => {
      await roster.reload({ quietly: true });
      polls.value += 1;
    },
    isPending && polls.value < CONTACT_POLL_MAX && CONTACT_POLL_MS,
  );
  return restart;
}

function OwedControls() {
  const code = fieldsCode.data;
  if (code) return <code.OwedFields {...texts} minOwed={minOwed} />;
  return (
    <>
      <span class="field toolbar-control" />
      <span class="field toolbar-control" />
      <span class="field toolbar-control" />
    </>
  );
}

export const load = () => roster.load();

export function View() {
  // A phone folds the fields away, and may be offline when they are unfolded.
  useEffect(() => void fieldsCode.load(), []);
  const { summary, generatedAt, contactsPending, total = roster.data?.clients.length ?? 0 } = roster.data ?? {};
  const restartPolling = useContactPolling(Boolean(contactsPending));
  return (
    <ConnectedScreen
      id="tab-clients"
      title={lang('Clients', 'Wateja')}
      description={
        roster.data &&
        dotted(
          lang(counted(total, 'client'), `Wateja ${total}`),
          generatedAt && `${lang('as of', 'ilivyokuwa')} ${timeAgo(generatedAt)}`,
        )
      }
      mainAction={{ label: lang('New Client', 'Mteja Mpya'), run: openNewClientForm }}
      moreActions={[
        refreshAction(() => {
          restartPolling();
          return roster.refresh();
        }),
        { label: lang('Purge dormant accounts', 'Ondoa akaunti zilizolala'), run: openPurgeDormantModal },
      ]}
    >
      <Chips summary={summary} />
      <ActiveFilters list="client" filters={activeFilters()} onClear={resetClientFilters} />
      <RecordList<HostingClientState>
        searchId="clientSearch"
        source={clients}
        rowKey={(client) => String(client.whmcsClientId)}
        onRowClick={(client) => showClient(client.whmcsClientId)}
        query={texts.query}
        searchText={clientSearchText}
        failed={lang('Failed to load clients', 'Imeshindwa kupakia wateja')}
        empty={lang('No WHMCS clients on this connection yet.', 'Bado hakuna wateja wa WHMCS.')}
        filters={clientFilters(summary?.buckets)}
        filter={passesControls}
        filterKey={texts.dueFrom.value + texts.dueTo.value + (minOwed.value ?? '')}
        controls={<OwedControls />}
        isNarrowed={Boolean(texts.dueFrom.value || texts.dueTo.value || minOwed.value)}
        columns={[
          textColumn(lang('Client', 'Mteja'), (client) => client.name, {
            strong: true,
            detail: (client) => dotted(`#${client.whmcsClientId}`, client.companyName),
          }),
          textColumn(WORDS.email(), (client) => client.email, { phone: 'hidden' }),
          {
            header: WORDS.phone(),
            cell: ({ phoneNumber: number }) =>
              number && (
                <a href={`tel:${number}`} onClick={(event) => void onPhoneClick(event, number)}>
                  {number}
                </a>
              ),
          },
          amountColumn(lang('Outstanding', 'Deni'), (client) => client.outstanding, {
            currency: (client) => client.currencyCode,
          }),
          numberColumn(lang('Days overdue', 'Siku za kuchelewa'), (client) => client.maxDaysOverdue || null),
          badgeColumn(WORDS.status(), (client) => statusLook(client.status)),
        ]}
      />
      <WhmcsSearch query={texts.query} onClear={resetClientFilters} />
    </ConnectedScreen>
  );
}
