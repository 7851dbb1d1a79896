import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { FaviconField, ShareImageField } from '../branding/image-fields.tsx';
import { type DeclaredField, DeclaredSettings } from '../frame/declared-settings.tsx';
import { HostedDomainHint } from '../integrations/web-hosting.tsx';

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

export function View() {
  return (
    <Screen
      narrow
      title={lang('Store', 'Duka')}
      description={lang('How your store introduces itself.', 'Jinsi duka lako linavyojitambulisha.')}
    >
      <HostedDomainHint />
      <DeclaredSettings fields={STORE_FIELDS} />
    </Screen>
  );
}
