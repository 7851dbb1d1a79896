/*
 * Finds reports, templates, site pages, blog posts and scope units whose title holds the typed
 * text. Each group is first held to what the member may open or change, then turned into search
 * records, and the titles are matched last over the joined list. The lists that come from the
 * server have to be loaded through loadWebRecords beforehand, as webHits only reads what is there.
 */
import { pageIdOf } from '#contract/attorneys/website/site.ts';
import { type ScopeUnit, unitName } from '#contract/company/scope-units.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { present } from '#ui/present.ts';
import { may, mayOpen, roleView } from '../access.ts';
import { blogPosts, openPost } from '../blog/blog-data.ts';
import { firmSettings } from '../firm-data.ts';
import { reportLook } from '../reports/report-names.ts';
import { REPORT_RULES } from '../reports/report-rules.ts';
import { PRACTICE_PHASES, SUPPORTING_OPERATIONS } from '../role-scope/role-words.ts';
import { canManageRoles, reportAllowed } from '../roles/role-view.ts';
import { docTemplates } from '../shop/shop-data.ts';
import { docTemplateTitle } from '../shop/template-words.ts';
import { publicSite } from '../website/site-data.ts';

/**
 * The rows come as a function, so they are not read at all for a section the member may not open.
 * A list that is not loaded yet counts as empty.
 */
function offered<Row>(
  section: string,
  rows: () => readonly Row[] | undefined,
  hit: (row: Row) => SearchRecord,
): SearchRecord[] {
  return mayOpen(section) ? (rows() ?? []).map(hit) : [];
}

/** What the practice runs, for whoever may change it. */
function scopeHits(): SearchRecord[] {
  // Scope hits are tied to the right to manage roles instead of a section, because opening one
  // runs the roles action.
  if (!canManageRoles(roleView.value)) return [];
  const hits = (units: ScopeUnit[], badge: string) =>
    units.map((unit) => ({
      badge,
      title: lang(...unitName(unit, firmSettings.data ?? {})),
      open: () => runPageAction('roles'),
    }));
  return [
    ...hits(PRACTICE_PHASES, lang('Practice phase', 'Hatua ya kazi')),
    ...hits(SUPPORTING_OPERATIONS, lang('Supporting ops', 'Shughuli saidizi')),
  ];
}

/**
 * Loads only lists whose section is open to the member. Reports and scope units have no list to
 * load here, as their rows come from imported constants.
 */
export function loadWebRecords(): Promise<unknown> {
  const lists = present([
    mayOpen('blog') && blogPosts,
    mayOpen('diy') && docTemplates,
    mayOpen('website') && publicSite,
  ]);
  return Promise.all(lists.map((list) => list.load()));
}

/** Reports, templates, posts, the site's pages and the practice's scope, by their titles. */
export function webHits(text: string, most: number) {
  // The order of the groups decides which hits survive the cut to `most`. Reports are narrowed
  // twice, by the section and by the rule of each report.
  const found = [
    ...offered(
      'reports',
      () => REPORT_RULES.filter((rule) => reportAllowed(roleView.value, rule)),
      ({ key }) => ({
        badge: lang('Reports', 'Ripoti'),
        title: reportLook(key).label,
        open: () => showSection('reports', { section: key }),
      }),
    ),
    ...offered(
      'diy',
      () => docTemplates.data,
      (template) => ({
        badge: lang('Legal shop', 'Duka la sheria'),
        title: docTemplateTitle(template),
        open: () => showSection('diy', { section: 'templates' }),
      }),
    ),
    ...offered(
      'website',
      () => publicSite.data?.site?.website?.pages,
      (page) => ({
        badge: lang('Website', 'Tovuti'),
        title: page.title ?? '',
        open: () => showSection('website', { page: pageIdOf(page) }),
      }),
    ),
    ...offered(
      'blog',
      () => blogPosts.data,
      (post) => ({
        badge: lang('Blog', 'Blogu'),
        title: post.title ?? '',
        // The section is shown first, and the post itself opens only if that succeeded and the
        // member holds diy.write.
        open: () => showSection('blog') && may('diy.write') && openPost(post),
      }),
    ),
    ...scopeHits(),
  ].filter(({ title }) => holdsTyped(title, text));
  // Counted before the cut, so the card can tell that there are more hits than it shows.
  return { total: found.length, first: found.slice(0, most) };
}
