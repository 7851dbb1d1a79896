/*
 * Shows a signed-in referrer the state of their programme: key figures on top, and tabs for payout
 * methods, referrals, earnings and payouts below. All of it comes from one dashboard resource.
 * View waits for that reply and spreads it into Standing, which works out the totals and passes
 * the payout methods down, while each Entries table takes its own list straight from the same
 * resource. A refresh of that one resource therefore updates the figures and the tables together.
 */
import { Banknote, HandCoins, Hourglass, Landmark, Users } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import type { ReferralEntry, ReferrerDashboard } from '#contract/referrals/referral-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { PortalFrame, PortalTabs } from '#shell/portal/portal-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS, word } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { referralData, session } from '../referrer-session.ts';
import { PayoutMethods } from './payout-methods.tsx';

/**
 * Made once for the module, so the frame, the figures and the three tables share a single reply.
 */
const dashboard = referralData.resource('GET /referrals/me/dashboard');
const programme = word('Referral programme', 'Mpango wa kuleta wateja');
const referralsLabel = word('Referrals', 'Biashara ulizoleta');

/**
 * Each status code maps to its English word, its Swahili word and the tone of its badge. The codes
 * are also what totalOf is asked to count, so a renamed code has to change in both places.
 */
const statuses = vocabulary({
  sent: ['sent', 'imetumwa', 'success'],
  paid: ['paid', 'imelipwa', 'success'],
  failed: ['failed', 'imeshindwa', 'danger'],
  cancelled: ['cancelled', 'imeghairiwa', 'danger'],
  processing: ['processing', 'inashughulikiwa', 'info'],
  pending: ['pending', 'inasubiri', 'warning'],
  pending_payout: ['pending payout', 'inasubiri kulipwa', 'warning'],
});

/**
 * One table serves three lists, and kind is both the key in the reply and the switch for the
 * columns. A list that the reply leaves out is shown as empty. Payouts head their first column
 * with the method where the others name the business, and referrals have no amount column: the
 * condition then yields false in its place.
 */
function Entries({ kind }: { kind: 'referrals' | 'earnings' | 'payouts' }) {
  return (
    <RecordList<ReferralEntry>
      source={partOf(dashboard, (reply) => reply[kind] ?? [])}
      rowKey={({ entryId }) => entryId}
      search={false}
      empty={lang('Nothing here yet.', 'Bado hakuna kitu hapa.')}
      columns={[
        textColumn(kind === 'payouts' ? WORDS.method() : lang('Business', 'Biashara'), ({ title }) => title, {
          strong: true,
        }),
        dateColumn(WORDS.date(), ({ date }) => date),
        kind !== 'referrals' && amountColumn(WORDS.amount(), ({ amount }) => amount),
        badgeColumn(WORDS.status(), ({ status }) => ({
          label: statuses.label(status).replaceAll('_', ' '),
          tone: statuses.look(status).tone ?? 'warning',
        })),
      ]}
    />
  );
}

/**
 * Adds up the amounts of the entries whose status is among those counted, with every other entry
 * adding 0. With a pending entry of 300 and a failed one of 200, counting 'pending' gives 300. An
 * empty list gives a formatted zero.
 */
const totalOf = (entries: ReferralEntry[], ...counted: string[]) =>
  formatMoney(sumBy(entries, ({ status, amount }) => (counted.includes(status) ? amount : 0)));
const addSamples = () => runRequest({ request: () => referralData.call('POST /referrals/me/sandbox-records') });

/**
 * The lists default to empty, because the reply may leave them out and both the lengths and the
 * sums need an array. Awaiting payout is summed from the earnings but paid out from the payouts,
 * so an earning marked paid leaves the first figure without adding to the second by itself. The
 * sandbox notice goes away as soon as there is one referral.
 */
function Standing({ referrals = [], earnings = [], payouts = [], payoutMethods = [], sandbox }: ReferrerDashboard) {
  return (
    <>
      {sandbox && referrals.length === 0 && (
        <Notice
          actions={
            <Button size="small" onClick={addSamples}>
              {lang('Add sample records', 'Ongeza mifano')}
            </Button>
          }
        >
          {lang(
            'This is a sandbox: no business signs up here, and no money is paid.',
            'Haya ni majaribio: hakuna biashara inayojisajili hapa, wala fedha zinazolipwa.',
          )}
        </Notice>
      )}
      <KpiStrip>
        <KpiCard label={referralsLabel()} icon={Users} value={referrals.length} />
        <KpiCard
          label={lang('Awaiting payout', 'Inasubiri kulipwa')}
          icon={Hourglass}
          tone="warning"
          value={totalOf(earnings, 'pending', 'pending_payout', 'processing')}
        />
        <KpiCard
          label={lang('Paid out', 'Imelipwa')}
          icon={Banknote}
          tone="success"
          value={totalOf(payouts, 'sent', 'paid')}
        />
      </KpiStrip>
      <PortalTabs
        label={programme()}
        tabs={[
          {
            id: 'methods',
            icon: Landmark,
            label: lang('Payout methods', 'Njia za malipo'),
            panel: <PayoutMethods methods={payoutMethods} />,
          },
          { id: 'referrals', icon: Users, label: referralsLabel(), panel: <Entries kind="referrals" /> },
          { id: 'earnings', icon: HandCoins, label: lang('Earnings', 'Mapato'), panel: <Entries kind="earnings" /> },
          { id: 'payouts', icon: Banknote, label: lang('Payouts', 'Malipo'), panel: <Entries kind="payouts" /> },
        ]}
      />
    </>
  );
}

export function View() {
  // Until the reply is in, both names are undefined: the frame then shows the brand name, and the
  // caption gets no code. The frame stands outside Loaded, so signing out is possible even while
  // the dashboard is loading or has failed.
  const { fullName, referralCode } = dashboard.data?.referrer ?? {};
  return (
    <PortalFrame name={fullName ?? 'Vexla'} caption={dotted(programme(), referralCode)} onSignOut={session.forget}>
      <Loaded resource={dashboard}>{(reply) => <Standing {...reply} />}</Loaded>
    </PortalFrame>
  );
}
