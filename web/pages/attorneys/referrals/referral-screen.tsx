/*
 * Draws the referrals screen: tabs for referrals, partner firms and fees, each with its table, row
 * actions and create button. The `shown` signal picks the table and the main action together.
 * Tables read shared lists from referral-data.ts, joined where a row needs names from another
 * list. Row actions depend on the member's rights and the state of the record, and either open a
 * dialog or send a request through runRequest.
 */
import { signal } from '@preact/signals';
import { canPushFee, feeMoves } from '#contract/attorneys/referral-fee-moves.ts';
import type { Referral, ReferralFee, ReferralPartner } from '#contract/attorneys/referral.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { joined } from '#core/requests/joined.ts';
import type { Result } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { canMove } from '#core/session/rights.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { copyLink } from '#ui/actions/copy-text.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Tabs } from '#ui/screen/tabs.tsx';
import { amountColumn, badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../access.ts';
import { EVERY_FIGURE } from '../figures/every-figure.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { shownName } from '../labels/human-label.ts';
import { referralFeeStatuses, referralStatuses } from '../labels/terms.ts';
import {
  directions,
  feeKinds,
  partnerLabel,
  referralFees,
  referralLabel,
  referralPartners,
  referrals,
} from './referral-data.ts';

/**
 * Loads the dialogs on first use; later calls get the same module without another download.
 */
const dialogs = () => import('./referral-dialogs.tsx');

/**
 * Kept outside View, so the chosen tab is still there when the member leaves the screen and comes
 * back.
 */
const shown = signal<'referrals' | 'partners' | 'fees'>('referrals');

/**
 * Keyed by the values of `shown`, so View can pick the main action by the current tab. Being a
 * function, it reads the labels in the present language.
 */
const creates = () => ({
  referrals: {
    label: lang('New referral', 'Uelekezaji mpya'),
    run: async () => void (await dialogs()).openReferralDialog(),
  },
  partners: {
    label: lang('New partner firm', 'Kampuni mshirika mpya'),
    run: async () => void (await dialogs()).openPartnerDialog(),
  },
  fees: {
    label: lang('Accrue referral fee', 'Rekodi ada ya uelekezaji'),
    run: async () => void (await dialogs()).openFeeDialog(),
  },
});

/**
 * The rows are the referrals alone; the partners are joined in because partnerLabel looks up firm
 * names in their list.
 */
const namedReferrals = joined([referrals], () => referrals.data ?? [], [referralPartners]);
/**
 * Fee rows name both a partner and a referral. Building on namedReferrals brings in both lists.
 */
const namedFees = joined([referralFees], () => referralFees.data ?? [], [namedReferrals]);

function ReferralList() {
  return (
    <RecordList<Referral>
      source={namedReferrals}
      rowKey={(referral) => referral.referralId}
      filters={[statusFilter(referralStatuses.options())]}
      empty={lang('No referrals yet.', 'Bado hakuna uelekezaji.')}
      columns={[
        textColumn(lang('Subject', 'Mada'), (referral) => shownName(referral.subject), {
          strong: true,
          // Shows the case number and title, and the summary only when there is neither.
          detail: ({ matterNo, matterTitle, summary }) => dotted(matterNo, shownName(matterTitle)) || summary,
        }),
        textColumn(lang('Partner firm', 'Kampuni mshirika'), ({ partnerId }) => partnerLabel(partnerId), {
          detail: ({ direction }) => directions.label(direction),
          phone: 'double',
        }),
        amountColumn(lang('Fixed fee', 'Ada maalum'), (referral) => referral.feeFixedTzs),
        amountColumn(lang('Case value', 'Thamani ya shauri'), (referral) => referral.matterValueTzs, {
          phone: 'hidden',
        }),
        dateColumn(lang('Response due', 'Jibu linahitajika'), (referral) => referral.responseDueAt),
        badgeColumn(WORDS.status(), (referral) => referralStatuses.look(referral.status)),
      ]}
      rowActions={(referral) => [
        may('referrals.write') && {
          label: lang('Accrue fee', 'Rekodi ada'),
          // Passing the row's referral fills in both the referral and its fixed fee as the first
          // amount.
          run: async () => void (await forDialog(dialogs()))?.openFeeDialog(referral),
        },
        may('referrals.write') && {
          label: WORDS.edit(),
          run: async () => void (await forDialog(dialogs()))?.openReferralDialog(referral),
        },
      ]}
    />
  );
}

/**
 * A partner without a portal token gets no menu entries, not even the one to rotate it. Copying
 * and opening the link need no write right; rotating does.
 */
function portalActions({ partnerId, portalToken }: ReferralPartner): OptionalItems<Action> {
  if (!portalToken) return [];
  // Encoded because a character such as `&` or `+` in the token would otherwise change the query.
  // The address uses the token of the row as it was drawn, so after a rotation the menu needs the
  // updated partner to give the new link.
  const address = `${publicOrigin()}/attorneys/partner-portal/?token=${encodeURIComponent(portalToken)}`;
  return [
    {
      label: lang('Copy portal link', 'Nakili kiungo cha portal'),
      run: () => copyLink(address, lang('Copied', 'Imenakiliwa')),
    },
    { label: lang('Open partner portal', 'Fungua portal ya mshirika'), run: () => openExternal(address) },
    may('referrals.write') && {
      label: lang('Rotate token', 'Badilisha tokeni'),
      run: () =>
        runRequest({
          confirm: lang(
            'Make a new portal link? The old one stops working.',
            'Tengeneza kiungo kipya? Cha zamani kitaacha kufanya kazi.',
          ),
          request: () =>
            firm.call('POST /attorneys/referral-partners/:partnerId/rotate-token', { params: { partnerId }, body: {} }),
          success: lang('New portal link ready', 'Kiungo kipya kiko tayari'),
          failure: firmFailure(),
        }),
    },
  ];
}

function PartnerList() {
  return (
    <RecordList<ReferralPartner>
      source={referralPartners}
      rowKey={(partner) => partner.partnerId}
      empty={lang('No partner firms yet.', 'Bado hakuna kampuni washirika.')}
      columns={[
        textColumn(lang('Partner firm', 'Kampuni mshirika'), (partner) => shownName(partner.firmName), {
          strong: true,
          detail: (partner) => dotted(shownName(partner.contactName), formatPhone(partner.phone)),
        }),
        textColumn(lang('Practice areas', 'Maeneo ya utaalamu'), (partner) => partner.practiceAreas?.join(', '), {
          phone: 'double',
        }),
        numberColumn(lang('Fee share', 'Mgao wa ada'), (partner) => partner.feeDefaultPct, {
          format: (share) => `${share}%`,
        }),
      ]}
      rowActions={portalActions}
    />
  );
}

/**
 * Offers only what the fee's present status allows. Without the write right the list is empty;
 * with it, an entry that does not apply is a falsy value in its place.
 */
function feeActions(fee: ReferralFee): OptionalItems<Action> {
  if (!may('referrals.write')) return [];
  const params = { feeId: fee.feeId };
  // The one way out for the fee requests, so they share the same failure handling. `confirm` is
  // given for cancelling alone; the other steps are sent at once.
  const send = (request: () => Promise<Result>, success: string, confirm?: string) =>
    runRequest({ request, success, failure: firmFailure(), confirm });
  // `status` selects the rule in feeMoves and is also the value sent, so the entry offered and the
  // change requested cannot differ. A status missing from feeMoves does not compile.
  const move = (status: keyof typeof feeMoves, label: string, confirm?: string) =>
    canMove(fee, feeMoves[status]) && {
      label,
      run: () =>
        send(
          () => firm.call('PATCH /attorneys/referral-fees/:feeId', { params, body: { status } }),
          lang('Referral fee updated', 'Ada ya uelekezaji imesasishwa'),
          confirm,
        ),
    };
  return [
    move('paid', lang('Mark paid', 'Weka kuwa imelipwa')),
    move('invoiced', lang('Mark invoiced', 'Weka kuwa imetolewa ankara')),
    canPushFee(fee) && {
      label: lang('Push to Accounting', 'Peleka Uhasibu'),
      run: () =>
        send(() => firm.call('POST /attorneys/referral-fees/:feeId/accounting', { params, body: {} }), linkedText()),
    },
    move(
      'cancelled',
      lang('Cancel fee', 'Ghairi ada'),
      lang(
        'Cancel this fee? Do so if it was entered wrongly, then enter it as it was agreed.',
        'Ghairi ada hii? Fanya hivyo kama iliingizwa kimakosa, kisha uiweke ilivyokubaliwa.',
      ),
    ),
  ];
}

/**
 * Shared by the success message and the fee table, so both use the same words. feeActions above
 * may refer to it because it runs only once the module has loaded.
 */
const linkedText = () => lang('Linked to Accounting', 'Imeunganishwa na Uhasibu');

function FeeList() {
  return (
    <RecordList<ReferralFee>
      source={namedFees}
      rowKey={(fee) => fee.feeId}
      filters={[statusFilter(referralFeeStatuses.options())]}
      empty={lang('No referral fees yet.', 'Bado hakuna ada za uelekezaji.')}
      columns={[
        textColumn(lang('Partner firm', 'Kampuni mshirika'), ({ partnerId }) => partnerLabel(partnerId), {
          strong: true,
          // Empty parts are removed before joining, so the dash appears only between a referral
          // and a note, never beside a blank.
          detail: ({ referralId, notes }) => [referralLabel(referralId), shownName(notes)].filter(Boolean).join(' — '),
        }),
        textColumn(lang('Kind', 'Aina'), (fee) => feeKinds.label(fee.kind), {
          // Shown only for a fee that carries a link id.
          detail: (fee) => fee.accountingLinkId && linkedText(),
          phone: 'double',
        }),
        amountColumn(WORDS.amount(), (fee) => fee.amountTzs),
        badgeColumn(WORDS.status(), (fee) => referralFeeStatuses.look(fee.status)),
      ]}
      rowActions={feeActions}
    />
  );
}

/**
 * The keys must match the values of `shown` and the keys of creates(); a new tab needs an entry in
 * each.
 */
const LISTS = { referrals: ReferralList, partners: PartnerList, fees: FeeList };

export function View() {
  // namedFees rests on the fees and, through namedReferrals, on the referrals and partners. The
  // tab counts need all three lists, whichever table is open.
  useFresh(namedFees);
  // The capital letter makes JSX treat it as a component. Another tab means another component, so
  // the table is mounted afresh and keeps nothing of the previous one.
  const List = LISTS[shown.value];
  const title = lang('Referrals', 'Uelekezaji');
  // A count is undefined until its list has data, so a tab does not claim 0 while loading.
  return (
    <FirmScreen
      section="referrals"
      figures={EVERY_FIGURE}
      title={title}
      mainAction={may('referrals.write') && creates()[shown.value]}
    >
      <Tabs
        label={title}
        value={shown.value}
        onChange={(list) => (shown.value = list)}
        options={[
          { value: 'referrals', label: title, count: referrals.data?.length },
          {
            value: 'partners',
            label: lang('Partner firms', 'Kampuni washirika'),
            count: referralPartners.data?.length,
          },
          { value: 'fees', label: lang('Fees', 'Ada'), count: referralFees.data?.length },
        ]}
      />
      <List />
    </FirmScreen>
  );
}
