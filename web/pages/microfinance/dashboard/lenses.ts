/*
 * Says what each lens puts on the dashboard and how the scope of its figures is worded. The
 * dashboard screen and the phone home both read this one table, so a change here reaches both.
 */
import type { Lens } from '#contract/microfinance/reports/portfolio.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { KpiKey } from './work-figures.tsx';

/**
 * Optional blocks only; a name listed here has an effect where a screen tests for it with
 * `includes`.
 */
type Block = 'profit' | 'branches' | 'charts' | 'approved' | 'picker';

interface LensLook {
  title: () => string;
  kpis: KpiKey[];
  /** Besides the portfolio cards and the pending applications, which every lens has. */
  shows: Block[];
}

/**
 * Typed as a `Record` over `Lens`, so a new lens will not compile until it has an entry. The order
 * of `kpis` is the order in which the ticker shows them.
 */
export const LENSES: Record<Lens, LensLook> = {
  institution: {
    title: () => lang('Institution overview', 'Muhtasari wa taasisi'),
    kpis: ['pending_decision', 'approved_awaiting', 'disbursed_month', 'collected_month'],
    shows: ['profit', 'branches', 'charts', 'approved', 'picker'],
  },
  branch: {
    title: () => lang('Branch overview', 'Muhtasari wa tawi'),
    kpis: ['pending_decision', 'approved_awaiting', 'due_today', 'in_arrears'],
    shows: ['branches', 'charts', 'approved', 'picker'],
  },
  officer: {
    title: () => lang('My portfolio', 'Mikopo yangu'),
    kpis: ['due_today', 'collected_today', 'in_arrears', 'arrears_amount'],
    shows: [],
  },
};

/** What the figures cover, given the names of the branches that have any. */
export function scopeNote(lens: Lens, branchNames: string[]): string {
  const count = branchNames.length;
  if (lens === 'officer') {
    // An officer's branch is named only when there is exactly one, as in "Loans you manage ·
    // Arusha".
    return [lang('Loans you manage', 'Mikopo unayosimamia'), ...(count === 1 ? branchNames : [])].join(' · ');
  }
  // With one branch or none this is passed over, and the line below names the branch or gives an
  // empty text.
  if (lens === 'institution' && count > 1) return `${lang('All branches', 'Matawi yote')} · ${count}`;
  // Three names are written out with commas; from four on, a count takes their place to keep the
  // line short.
  return count > 3 ? lang(counted(count, 'branch', 'branches'), `matawi ${count}`) : branchNames.join(', ');
}
