/*
 * Checks which apps a member gets, in which order, and which phone tabs follow from them. Each
 * case names the app keys held, the audience and the clicks, then compares the resulting
 * addresses. The real catalogue is used, so its order, pins and addresses are part of the expected
 * values.
 */
import { describe, expect, test } from 'vitest';
import { activeFooterTab, buildMobileFooterTabs, type FooterChoice } from '../phone/footer-tabs.ts';
import { appCatalogue } from './app-catalogue.ts';
import { accessibleApps, type AppAudience, type ClickCounts, matchesApp } from './app-rules.ts';

/**
 * The defaults describe an ordinary member without projects for whom every page is built. The
 * audience is spread last, so a case can replace any of them.
 */
function appsOf(held: string[] | '*', audience: Partial<AppAudience> = {}, clicks: ClickCounts = {}) {
  const hasAppAccess = (key: string) => held === '*' || held.includes(key);
  const everyPage = { isOperator: false, usesProjects: false, hasPage: () => true };
  return accessibleApps(appCatalogue, { ...everyPage, hasAppAccess, ...audience }, clicks);
}

const landings = (apps: { effectiveHref: string }[]) => apps.map((app) => app.effectiveHref);

describe("a member's apps", () => {
  // In the first case neither entry's own key is held, so each lands on its other half. The order
  // is the catalogue's, not that of the held keys: the entry with ai_cpa stands before the one
  // with crm.
  test.each<[string, string[], Partial<AppAudience>, string[]]>([
    ['half of a merged entry opens that half', ['crm', 'ai_cpa'], {}, ['/ai-cpa/', '/crm/']],
    [
      'an app whose page is not built is left out',
      ['hotel', 'pos'],
      { hasPage: (path) => path === '/pos/' },
      ['/pos/'],
    ],
    ["the connector is the operator's alone", ['whmcs_connector'], {}, []],
    ['the operator sees it', ['whmcs_connector'], { isOperator: true }, ['/whmcs-connector/']],
    ['projects come with teamwork', ['teamwork'], { usesProjects: true }, ['/teamwork/', '/teamwork/?mode=projects']],
  ])('%s', (_case, held, audience, expected) => {
    expect(landings(appsOf(held, audience))).toEqual(expected);
  });

  test('pinned apps lead, then the most clicked, then catalogue order', () => {
    // Accounting leads by its pin although it has no clicks. Hotel with 5 passes inventory with 3,
    // and payments and pos, tied at 0, keep their catalogue order.
    const apps = appsOf(
      ['accounting', 'payments', 'inventory', 'pos', 'hotel'],
      {},
      { '/inventory/': 3, '/hotel/': 5 },
    );
    expect(landings(apps)).toEqual(['/accounting/', '/hotel/', '/inventory/', '/payments/', '/pos/']);
  });

  test('the filter reads names and groups in both languages', () => {
    // "financ" finds payments through its group, "malipo" through its Swahili name.
    const found = (query: string) => landings(appsOf(['payments', 'hotel']).filter((app) => matchesApp(app, query)));
    expect(['financ', 'malipo', 'hotel', 'stock'].map(found)).toEqual([
      ['/payments/'],
      ['/payments/'],
      ['/hotel/'],
      [],
    ]);
  });
});

describe('the phone tabs', () => {
  // Accounting alone offers places, four of them. With two apps in a bar of five, three places fit
  // and "vendors" is left out.
  const placesOf: FooterChoice['placesOf'] = ({ appKey }) =>
    appKey === 'accounting'
      ? ['invoices', 'bills', 'customers', 'vendors'].map((id) => ({ sectionId: id, label: id }))
      : [];
  const bar = (held: string[] | '*', choice: Partial<FooterChoice> = {}) =>
    buildMobileFooterTabs({ apps: appsOf(held), pinnedHref: '', clickCounts: {}, placesOf, capacity: 5, ...choice });

  // In the third case the pin names /crm/, which is the landing of the messaging entry when only
  // that half is held.
  test.each<[string, string[] | '*', Partial<FooterChoice>, string]>([
    [
      'clicks never move the recipe',
      '*',
      { pinnedHref: '/hotel/', clickCounts: { '/pos/': 900 } },
      '/dashboard/ /accounting/ /hotel/ /social-media/',
    ],
    [
      'a pinned app stands once; rank fills the rest',
      '*',
      { pinnedHref: '/accounting/', clickCounts: { '/pos/': 2 } },
      '/dashboard/ /accounting/ /social-media/ /pos/',
    ],
    ['a pin finds its merged entry', ['crm', 'pos', 'hotel'], { pinnedHref: '/crm/' }, '/crm/ /pos/ /hotel/'],
    [
      'two apps leave room for places',
      ['dashboard', 'accounting'],
      {},
      '/dashboard/ /accounting/ /accounting/?tab=invoices /accounting/?tab=bills /accounting/?tab=customers',
    ],
  ])('%s', (_case, held, choice, expected) => {
    expect(
      bar(held, choice)
        .tabs.map((tab) => tab.href)
        .join(' '),
    ).toBe(expected);
  });

  // "journals" has no tab of its own here, so the app's tab is active instead. The root counts as
  // the dashboard, while a path that merely begins with similar letters matches nothing.
  test.each([
    ['/accounting/', 'bills', '/accounting/?tab=bills'],
    ['/accounting/index.html', 'journals', '/accounting/'],
    ['/', '', '/dashboard/'],
    ['/dashboard-old/', 'bills', undefined],
  ])('on %s showing "%s" the active tab is %s', (pathname, activeSection, expected) => {
    expect(activeFooterTab(bar(['dashboard', 'accounting']).tabs, { pathname, activeSection })?.href).toBe(expected);
  });
});
