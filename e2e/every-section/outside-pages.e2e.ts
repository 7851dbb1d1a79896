/*
 * Registers a browser test for each page that opens without signing in, once per variant of
 * screen, language and theme. A test opens the page, collects its loading, layout and
 * accessibility problems, enters the portal if the page is one, and at the end demands that no
 * request carried the member's token. The page list is found rather than written down, so a new
 * portal page fails until WAYS_IN has an entry for its address. Problems are soft expectations, so
 * one run reports them for several views.
 */
import type { Page } from '@playwright/test';
import { partnerLinks } from '#server/attorneys/referrals/partner-portal-area.ts';
import { openSession, visitors } from '#server/customer-portal/visitors.ts';
import { mailTokenOf } from '#server/mail/testing/hosted-company.ts';
import { loans } from '#server/microfinance/loans/loan-records.ts';
import { borrowers } from '#server/microfinance/portal/borrowers.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { referrerPortal } from '#server/referrals/referrers.ts';
import { findPages } from '#tooling/build/pages.ts';
import { seriousAccessibilityFindings, sidewaysOverflow } from '../harness/screen-problems.ts';
import { settled } from '../harness/settled.ts';
import { expect, PHONE, test } from '../harness/test.ts';
import { openMail } from '../mail/mail-page.ts';

const VARIANTS = [
  { name: 'wide in English', viewport: { width: 1360, height: 860 }, language: 'en', theme: 'light' },
  { name: 'on a phone in Swahili', viewport: PHONE, language: 'sw', theme: 'dark' },
];

/** Every portal needs a line here: how one of the demo company's people gets in. */
const WAYS_IN: Partial<Record<string, (page: Page, demo: SignedIn) => Promise<unknown>>> = {
  '/kit/portal/': (page) => page.goto('/kit/portal/?token=sample'),
  '/microfinance/portal/': (page, { context }) => {
    const [loan] = loans.list(context, { status: 'active' });
    return page.goto(`/microfinance/portal/?token=${borrowers.signIn(context, loan?.clientId ?? '').token}`);
  },
  '/attorneys/partner-portal/': (page, { context }) => {
    const [partnerId = ''] = partnerLinks.subjectIds(context);
    return page.goto(`/attorneys/partner-portal/?token=${partnerLinks.signIn(context, partnerId).token}`);
  },
  '/portal/customer/': (page, { context }) => {
    const { sessionId } = openSession(context, visitors.list(context)[0] ?? {}, 'magic_link');
    return page.goto(`/portal/customer/?session=${sessionId}`);
  },
  '/referrals/dashboard/': (page, { context }) => {
    const [referrerId = ''] = referrerPortal.subjectIds(context);
    return page.goto(`/referrals/dashboard/?_admin_token=${referrerPortal.signIn(context, referrerId).token}`);
  },
  '/mail/': (page, demo) => openMail(page, mailTokenOf(demo.context, 'owner@demo.test', 'admin')),
};

/** These show nothing of their own: they lead on, or serve another page. */
const WITHOUT_SCREEN = [
  '/',
  '/portal/',
  '/customer-portal/',
  '/login/',
  '/register/',
  '/app-login/session-bridge.html',
  '/pdf-viewer.html',
];

/** These take a signed-in member on to the app. */
const WAYS_INTO_THE_APP = ['/app-login/'];

/**
 * Addresses are compared as whole strings, so an entry of WITHOUT_SCREEN takes effect only when
 * its slashes match too.
 */
const outsidePages = findPages().filter(
  ({ signedIn, address }) => !signedIn && address !== '/kit/' && !WITHOUT_SCREEN.includes(address),
);

async function problemsOn(page: Page): Promise<string[]> {
  await settled(page);
  return [
    ...(await page.locator('.load-failure').allInnerTexts()),
    ...(await sidewaysOverflow(page)),
    ...(await seriousAccessibilityFindings(page)),
  ];
}

async function visitTabs(page: Page): Promise<void> {
  expect.soft(await problemsOn(page), 'first view').toEqual([]);
  const tabs = await page.getByRole('tablist').first().getByRole('tab').all();
  // The first tab is taken to be the one already open and checked as the first view: of three
  // tabs, only the second and third are clicked.
  for (const tab of tabs.slice(1)) {
    await tab.click();
    expect.soft(await problemsOn(page), await tab.innerText()).toEqual([]);
  }
}

for (const { address, isPortal } of outsidePages) {
  for (const { name, viewport, language, theme } of VARIANTS) {
    test(`${address} ${name}, without the member's token`, async ({ page, demo, signInAs }) => {
      // For an address in WAYS_INTO_THE_APP the later spread overrides the stored token, as the
      // page would otherwise lead away. For other addresses the value is false, and spreading
      // false adds no key.
      const withoutMember = WAYS_INTO_THE_APP.includes(address) && { 'vexla-auth-token': '' };
      await signInAs(demo, { 'vexla-lang': language, 'vexla-theme': theme, ...withoutMember });
      await page.setViewportSize(viewport);
      const sentToken: string[] = [];
      // Listening starts before the page is opened, so the requests of its first load count too.
      page.on('request', (request) => {
        if (request.headers().authorization?.includes(demo.token)) sentToken.push(request.url());
      });

      await page.goto(address);
      expect.soft(await problemsOn(page), 'signed out').toEqual([]);
      if (isPortal) {
        // This expectation is not soft: without an entry the optional call below would do nothing,
        // and the signed-out page would be examined as if it were the portal.
        expect(WAYS_IN[address], 'a way into the portal').toBeDefined();
        await WAYS_IN[address]?.(page, demo);
        await visitTabs(page);
      }
      // As any script of the page would ask.
      await page.evaluate(() => fetch('/api/auth/health').then(({ ok }) => ok));
      expect(sentToken).toEqual([]);
    });
  }
}
