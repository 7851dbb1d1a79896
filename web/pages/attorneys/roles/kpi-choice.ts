/*
 * Chooses the figure cards for the dashboard and the other sections. The registry says where a
 * card belongs and which flows feed it; kpiVisible then checks it against the role's money rights,
 * the practice's scope and either an explicit list or the role's flows. The registry's order is
 * the display order wherever no list is given.
 */
import { ROLE_KPI_PRESETS } from './role-tables.ts';
import { canSeeMoney, flowsInScope, roleActionSet, type RoleView } from './role-view.ts';

interface KpiRule {
  /** The sections besides the dashboard that carry the card. */
  tabs: string[];
  /** The flows whose work it counts. */
  sources?: string[];
  money?: boolean;
}

/**
 * satisfies checks each rule yet keeps the literal keys, from which KpiKey is derived.
 */
const KPI_REGISTRY = {
  'open-matters': { tabs: ['matters'] },
  'intake-queue': { tabs: ['matters'], sources: ['new-matter'] },
  'hearings-today': { tabs: ['matters', 'calendar'], sources: ['hearing'] },
  'appointments-today': { tabs: ['calendar'], sources: ['appointment'] },
  'bookings-month': { tabs: ['calendar'], sources: ['appointment'] },
  'unpaid-invoices': { tabs: ['matters'], sources: ['billing', 'trust'], money: true },
  renewals: { tabs: [] },
  'clients-count': { tabs: [], sources: ['client'] },
  'parties-count': { tabs: [], sources: ['party'] },
  'conflict-open': { tabs: ['conflict'], sources: ['conflict'] },
  'referrals-open': { tabs: ['referrals'], sources: ['referral'] },
  'diy-open': { tabs: ['diy'], sources: ['diy-job'] },
  'pending-tasks': { tabs: [] },
} satisfies Record<string, KpiRule>;

export type KpiKey = keyof typeof KPI_REGISTRY;

const isKpi = (key: string): key is KpiKey => Object.hasOwn(KPI_REGISTRY, key);
export const EVERY_KPI = Object.keys(KPI_REGISTRY).filter(isKpi);
const ruleOf = (key: KpiKey): KpiRule => KPI_REGISTRY[key];

function kpiVisible(view: RoleView, key: KpiKey, listed: readonly string[] | undefined): boolean {
  const { money, sources } = ruleOf(key);
  if ((money && !canSeeMoney(view)) || !flowsInScope(view, sources)) return false;
  // A list settles the matter, even when its answer is no. Without one, a card needs a flow the
  // role may start, and a card without sources is shown.
  return listed?.includes(key) ?? sources?.some((flow) => roleActionSet(view).includes(flow)) ?? true;
}

function homeKpis(view: RoleView): KpiKey[] {
  const own = view.custom?.kpis?.length ? view.custom.kpis : undefined;
  const preset = view.preset ?? (view.isFullAccess && !view.role ? 'attorneys_admin' : undefined);
  const listed = own ?? (preset && ROLE_KPI_PRESETS[preset]);
  // A custom role's own list is used as it stands. Otherwise three cards are taken and
  // 'pending-tasks' goes last; with no preset that is open-matters, intake-queue, hearings-today,
  // pending-tasks. The visibility check follows the cut, so a hidden card is not replaced.
  const keys = own ?? [...(listed ?? EVERY_KPI).filter((key) => key !== 'pending-tasks').slice(0, 3), 'pending-tasks'];
  return keys.filter(isKpi).filter((key) => kpiVisible(view, key, listed));
}

/** The cards of a section, four at most. */
export function kpisForTab(view: RoleView, section = 'dashboard'): KpiKey[] {
  const isHome = ['', 'dashboard', 'today'].includes(section);
  const keys = isHome
    ? homeKpis(view)
    : EVERY_KPI.filter((key) => ruleOf(key).tabs.includes(section) && kpiVisible(view, key, undefined));
  return keys.slice(0, 4);
}
