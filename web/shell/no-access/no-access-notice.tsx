/*
 * Draws the screen that explains a closed page. The outcome in the notice picks the icon, the
 * title and the text, and a landing, where there is one, adds a button to a page the member can
 * open. Signing out is offered in every case.
 */
import { LockKeyhole, Store } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { AccessNotice } from '#core/session/access.ts';
import { moduleOfPath } from '#core/session/module-paths.ts';
import { pageAddress } from '#core/session/page-address.ts';
import { companyName, memberName } from '#core/session/session-store.ts';
import { logout } from '#core/session/sign-out.ts';
import { Button, LinkButton } from '#ui/button.tsx';
import { IconBox } from '#ui/icon-box.tsx';
import { Row, Stack } from '#ui/layout.tsx';
import { appCatalogue } from '../apps/app-catalogue.ts';
import { BrandMark } from '../public/brand-mark.tsx';
import './no-access-notice.css';

/**
 * An app's other half has a key of its own but shares the app's name, so either key leads to the
 * same words. A key that is in neither place of the catalogue gets the general wording.
 */
function moduleName(key: string | undefined): string {
  const app = appCatalogue.find(({ appKey, otherHalf }) => appKey === key || otherHalf?.appKey === key);
  return app ? lang(app.name, app.swahiliName) : lang('this module', 'moduli hii');
}

/**
 * The order of the checks decides: a denied module returns first, then the POS app, and the last
 * return takes whatever is left.
 */
function wordsFor(notice: AccessNotice) {
  if (notice.outcome === 'module-denied') {
    const name = moduleName(notice.module);
    return {
      icon: LockKeyhole,
      title: lang(`You don't have access to ${name}`, `Huna ruhusa ya kufungua ${name}`),
      text: lang(
        'If you need it for your work, ask an administrator to add it to your access in team settings.',
        'Ikiwa unaihitaji kwa kazi yako, mwombe msimamizi akuongezee ruhusa kwenye mipangilio ya timu.',
      ),
    };
  }
  // The flag counts as much as the outcome, so somebody who sells in the POS app is sent there and
  // not told to ask an administrator for modules.
  if (notice.outcome === 'pos-app' || notice.sellsInPosApp) {
    return {
      icon: Store,
      title: lang('Sales are made in the Vexla POS app', 'Mauzo hufanyika kwenye app ya Vexla POS'),
      text: lang(
        'Open Vexla POS on your till or phone, and sign in there with this same account.',
        'Fungua Vexla POS kwenye mashine ya mauzo au simu yako, kisha ingia kwa akaunti hii hii.',
      ),
    };
  }
  return {
    icon: LockKeyhole,
    title: lang('Nothing is open to you here yet', 'Bado hujapewa moduli yoyote hapa'),
    text: lang(
      'Ask an administrator to choose your modules in team settings.',
      'Mwombe msimamizi akuchagulie moduli kwenye mipangilio ya timu.',
    ),
  };
}

/** Stands in place of a page that is closed to the member: why, and where they can work instead. */
export function NoAccessNotice({ notice }: { notice: AccessNotice }) {
  const { icon, title, text } = wordsFor(notice);
  // Not every kind of notice has a landing, hence the test with `in`. Null leaves out the Open
  // button.
  const landing = 'landing' in notice ? notice.landing : null;
  // Worked out even without a landing, but used only inside the button that depends on one.
  const landingName = moduleName(moduleOfPath(landing ?? ''));

  return (
    <main class="no-access">
      <BrandMark />
      <Stack align="center" class="no-access-card">
        <IconBox icon={icon} />
        <h1>{title}</h1>
        <p class="muted">{text}</p>
        <Row justify="center">
          {landing && (
            <LinkButton variant="primary" href={pageAddress(landing)}>
              {lang(`Open ${landingName}`, `Fungua ${landingName}`)}
            </LinkButton>
          )}
          <Button onClick={logout}>{lang('Sign Out', 'Toka')}</Button>
        </Row>
      </Stack>
      <small class="muted">
        {memberName()} · {companyName()}
      </small>
    </main>
  );
}
