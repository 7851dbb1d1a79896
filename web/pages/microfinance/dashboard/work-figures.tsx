/*
 * Turns one set of dashboard figures into a strip of KPI cards. A table maps each key to a
 * function that builds a card's props, so money, wording and access are worked out when the card
 * is rendered, not when the module loads. The strip component looks up the builders by key, in the
 * order its caller gives. A card that leads somewhere gets its click handler only if the user may
 * open the section behind it.
 */
import {
  BadgeCheck,
  Banknote,
  CalendarClock,
  HandCoins,
  Hourglass,
  Sprout,
  TrendingUp,
  TriangleAlert,
} from 'lucide-preact';
import type { DashboardFigures } from '#contract/microfinance/reports/portfolio.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { KpiCard, type KpiCardProps, KpiStrip } from '#ui/display/kpi-card.tsx';
import { mayOpen } from '../access.ts';
import { mfOpenLoansTab } from '../loans/loans-tab.ts';

/**
 * English puts the number first and Swahili puts it last: 1 gives "1 loan" or "mikopo 1", and 3
 * gives "3 loans" or "mikopo 3". Zero takes the English plural. The Swahili word does not change
 * with the count, so one form is enough.
 */
export function counted(count: number, one: string, several: string, swahili: string): string {
  return lang(`${count} ${count === 1 ? one : several}`, `${swahili} ${count}`);
}

const loanCount = (count: number) => counted(count, 'loan', 'loans', 'mikopo');
/**
 * Access is tested while the card is built, not on the click. An undefined result leaves the card
 * without a handler, so the figure still shows to a user who can't open the section.
 */
const opens = (section: string) => (mayOpen(section) ? () => goToSection(section) : undefined);

/**
 * `satisfies` checks each builder against the card's props but keeps the literal keys, from which
 * KpiKey is derived. A plain Record annotation would widen them to string, and a mistyped key
 * would then compile.
 */
export const KPIS = {
  // Leads to one tab inside the loans section, which `opens` can't express since it takes only a
  // section, so the access test is written out here.
  approved_awaiting: (figures) => ({
    icon: BadgeCheck,
    tone: 'info',
    label: lang('Approved · awaiting disbursement', 'Zimeidhinishwa · zinasubiri kutolewa'),
    value: formatMoney(figures.approvedAwaitingAmount),
    caption: loanCount(figures.approvedAwaitingCount),
    onClick: mayOpen('loans') ? () => mfOpenLoansTab('approved') : undefined,
  }),
  pending_decision: (figures) => ({
    icon: Hourglass,
    tone: 'info',
    label: lang('Waiting for a decision', 'Zinasubiri uamuzi'),
    value: formatMoney(figures.pendingApplicationsAmount),
    caption: counted(figures.pendingApplicationsCount, 'application', 'applications', 'maombi'),
    onClick: opens('applications'),
  }),
  disbursed_month: (figures) => ({
    icon: HandCoins,
    tone: 'success',
    label: lang('Disbursed this month', 'Zilizotolewa mwezi huu'),
    value: formatMoney(figures.disbursedMonthAmount),
    caption: loanCount(figures.disbursedMonthCount),
  }),
  collected_month: (figures) => ({
    icon: Banknote,
    tone: 'success',
    label: lang('Collected this month', 'Makusanyo ya mwezi huu'),
    value: formatMoney(figures.collectedMonthAmount),
    caption: lang('Repayments received', 'Malipo yaliyopokelewa'),
    onClick: opens('payments'),
  }),
  collected_today: (figures) => ({
    icon: Banknote,
    tone: 'success',
    label: lang('Collected today', 'Makusanyo ya leo'),
    value: formatMoney(figures.collectedTodayAmount),
    caption: lang("Today's repayments", 'Malipo ya leo'),
    onClick: opens('payments'),
  }),
  due_today: (figures) => ({
    icon: CalendarClock,
    tone: 'warning',
    label: lang('Due today', 'Zinadaiwa leo'),
    value: formatMoney(figures.dueTodayAmount),
    caption: counted(figures.dueTodayCount, 'installment', 'installments', 'awamu'),
    onClick: opens('payments'),
  }),
  // Shows the number of loans as the value and the overdue amount in the caption. That amount is
  // the same figure `arrears_amount` shows as its value, so a strip with both cards repeats it.
  in_arrears: (figures) => ({
    icon: TriangleAlert,
    tone: 'danger',
    label: lang('Loans in arrears', 'Mikopo yenye madeni'),
    value: String(figures.loansInArrears),
    caption: lang('Overdue: ', 'Deni: ') + formatMoney(figures.arrearsAmount),
    onClick: opens('arrears'),
  }),
  arrears_amount: (figures) => ({
    icon: TriangleAlert,
    tone: 'danger',
    label: lang('Overdue amount', 'Kiasi kilichochelewa'),
    value: formatMoney(figures.arrearsAmount),
    caption: lang('Principal + interest overdue', 'Mtaji + riba iliyochelewa'),
    onClick: opens('arrears'),
  }),
  profit_live: (figures) => ({
    icon: Sprout,
    tone: 'highlight',
    label: lang('Expected profit · live loans', 'Faida inayotarajiwa · mikopo hai'),
    value: formatMoney(figures.expectedProfitActive),
    caption: lang('Interest and fees still to come', 'Riba na ada zinazosubiriwa'),
  }),
  profit_year: (figures) => ({
    icon: TrendingUp,
    tone: 'highlight',
    label: lang('Expected profit · this year', 'Faida inayotarajiwa · mwaka huu'),
    value: formatMoney(figures.expectedProfitYear),
    caption: lang('Earned, and due by December', 'Iliyopatikana, na ya hadi Desemba'),
  }),
} satisfies Record<string, (figures: DashboardFigures) => KpiCardProps>;

export type KpiKey = keyof typeof KPIS;

export const PROFIT_KPIS: KpiKey[] = ['profit_live', 'profit_year'];

/** What waits, what moved and what is late. */
export function WorkFigures({ keys, figures }: { keys: KpiKey[]; figures: DashboardFigures }) {
  // A key serves as both render key and element id, so `keys` must hold no duplicates. Underscores
  // become hyphens in the id: due_today gives kpi-due-today.
  return (
    <KpiStrip>
      {keys.map((key) => (
        <KpiCard key={key} id={`kpi-${key.replaceAll('_', '-')}`} {...KPIS[key](figures)} />
      ))}
    </KpiStrip>
  );
}
