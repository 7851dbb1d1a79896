/*
 * Tells a member why a page is closed to them and offers the ways onward. `wordsFor` turns the
 * notice into a title, a text and a `sells` flag; that flag, the deployment's POS address and the
 * member's access to Accounting then decide the icon and the buttons. A member who can sell in
 * Accounting gets different words from those `wordsFor` chose.
 */
import { Calculator, Lock } from 'lucide-preact';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { type AccessNotice, hasAppAccess } from '#core/session/landing/access.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { signOut } from '../links/sign-out.ts';
import { pageTitle } from './page-identity.ts';
import './closed-page.css';

/**
 * The order of the tests matters, as the last answer has no condition: it serves whatever the
 * first two let through, including a member without business access who sells in the POS app.
 */
function wordsFor(notice: AccessNotice) {
  const askAdministrator = lang(
    'Ask your administrator to give you access in the team settings.',
    'Mwombe msimamizi wako akupe ruhusa kwenye mipangilio ya timu.',
  );
  if (notice.outcome === 'module-denied') {
    const title = lang(`You don't have access to ${pageTitle.value}`, `Huna ruhusa ya kufungua ${pageTitle.value}`);
    return { title, text: askAdministrator, sells: false };
  }
  // `sellsInPosApp` separates someone who has been given nothing yet from someone whose work is
  // elsewhere; only the former is sent to the administrator.
  if (notice.outcome === 'no-business-access' && !notice.sellsInPosApp) {
    return {
      title: lang('No app is open to you yet', 'Bado hujapewa programu yoyote'),
      text: askAdministrator,
      sells: false,
    };
  }
  return {
    title: lang('Selling happens in the POS app', 'Mauzo hufanyika kwenye programu ya POS'),
    text: lang(
      'Open the POS app and sign in with this same account.',
      'Fungua programu ya POS na uingie kwa akaunti hii hii.',
    ),
    sells: true,
  };
}

/** Stands in place of a page that the member may not open, and says why and where to go. */
export function ClosedPage({ notice }: { notice: AccessNotice }) {
  const { title, text, sells } = wordsFor(notice);
  // Without an address of the POS app, whoever may open Accounting sells there.
  const sellsHere = sells && !deployment.posAppUrl && hasAppAccess('accounting');
  // Not every kind of notice has a `landing`, so the `in` test comes first. A missing or empty one
  // leaves out the button to the member's apps.
  const landing = 'landing' in notice && notice.landing;
  // Signing out is offered in every case. The POS and receipt buttons exclude each other, since
  // `sellsHere` requires that there be no POS address. With that address and a landing page, a
  // seller sees Sign Out, the POS app and their apps; without the address but with Accounting,
  // they see Sign Out and the receipt, even if there is a landing page.
  const ways = (
    <Row justify="center">
      <Button onClick={signOut}>{lang('Sign Out', 'Toka')}</Button>
      {sells && deployment.posAppUrl && (
        <LinkButton href={deployment.posAppUrl} newTab>
          {lang('Open the POS app', 'Fungua programu ya POS')}
        </LinkButton>
      )}
      {sellsHere && (
        <LinkButton variant="primary" href={moduleLink('accounting', { action: 'openNewSalesReceiptModal' })}>
          {lang('New sales receipt', 'Risiti mpya ya mauzo')}
        </LinkButton>
      )}
      {landing && !sellsHere && (
        <LinkButton variant="primary" href={pageAddress(landing)}>
          {lang('Go to my apps', 'Nenda kwenye programu zangu')}
        </LinkButton>
      )}
    </Row>
  );
  // The lock is for refused access; the calculator also covers `sellsHere`, which implies `sells`.
  return (
    <main class="closed-page">
      <Card>
        <EmptyState icon={sells ? Calculator : Lock} tone="accent" action={ways}>
          <h1>{sellsHere ? lang('You sell in Accounting', 'Unauza kwenye Uhasibu') : title}</h1>
          <p>
            {sellsHere
              ? lang(
                  'A sales receipt records what was sold and how it was paid.',
                  'Risiti ya mauzo hurekodi kilichouzwa na jinsi kilivyolipwa.',
                )
              : text}
          </p>
        </EmptyState>
      </Card>
    </main>
  );
}
