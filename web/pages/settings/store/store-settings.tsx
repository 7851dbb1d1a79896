/*
 * Draws the page where a store's name, domain, contacts and images are set. STORE_FIELDS describes
 * the inputs and DeclaredSettings renders them. Above them stand a hint about the hosted domain
 * and, for those with access to Ecommerce, a notice that leads to the place where the details
 * visitors see are kept.
 */
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { FaviconField, ShareImageField } from '../branding/image-fields.tsx';
import { type DeclaredField, DeclaredSettings } from '../frame/declared-settings.tsx';
import { HostedDomainHint } from '../integrations/web-hosting.tsx';

/**
 * Entries differ in how they are edited: some name a kind, the two images bring their own Editor,
 * and the name and domain give neither. The order here is the order handed to DeclaredSettings.
 */
const STORE_FIELDS: DeclaredField[] = [
  { key: 'ec-store-name', label: () => lang('Store name', 'Jina la duka') },
  { key: 'ec-store-domain', label: () => lang('Store domain', 'Kikoa cha duka') },
  { key: 'ec-store-email', kind: 'email', label: () => lang('Contact email', 'Barua pepe ya mawasiliano') },
  { key: 'ec-store-phone', kind: 'tel', label: () => lang('Contact phone', 'Simu ya mawasiliano') },
  { key: 'ec-store-description', kind: 'paragraph', label: WORDS.description },
  { key: 'faviconUrl', Editor: FaviconField, label: () => lang('Favicon', 'Ikoni ya tovuti') },
  {
    key: 'ogImageUrl',
    Editor: ShareImageField,
    label: () => lang('OG image, for link previews', 'Picha ya OG, kwa viungo'),
  },
];

/** The shop itself is drawn from the store's own record, which this page does not hold. */
function ShownInStore() {
  // The notice consists mainly of a link into Ecommerce, so whoever cannot open that app gets no
  // notice at all.
  if (!hasAppAccess('ecommerce')) return null;
  const link = (
    <LinkButton size="small" href={moduleLink('ecommerce', { tab: 'setup' })}>
      {lang('Store Setup', 'Usanidi wa Duka')}
    </LinkButton>
  );
  return (
    <Notice actions={link}>
      {lang(
        'The name, web address and contacts that visitors see are set in Ecommerce.',
        'Jina, anwani ya mtandao na mawasiliano ambayo wageni huona huwekwa kwenye Duka la Mtandaoni.',
      )}
    </Notice>
  );
}

export function View() {
  return (
    <Screen
      narrow
      title={lang('Store', 'Duka')}
      description={lang('How your store introduces itself.', 'Jinsi duka lako linavyojitambulisha.')}
    >
      <HostedDomainHint />
      <ShownInStore />
      <DeclaredSettings fields={STORE_FIELDS} />
    </Screen>
  );
}
