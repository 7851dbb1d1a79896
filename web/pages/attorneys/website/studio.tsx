/*
 * Draws the website screen: the editing cards beside a live preview, with publish, save and
 * preview actions above. The loaded site is copied into the shared editor state, which the cards
 * change and the preview turns into an address. `Studio` fills that state on its first render and
 * refreshes it when a newer site arrives. Saving takes its values from the same state, so the
 * actions in `View` need nothing passed up from the cards.
 */
import { useSignal, useSignalEffect } from '@preact/signals';
import { Eye, Globe, Save } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { type PublicSite, sitePath } from '#contract/attorneys/website/site.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { sectionQuery } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { usePolling } from '#core/time/polling.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { may } from '../access.ts';
import { textsToSend } from '../form-values.ts';
import { AiPanel } from './ai-panel.tsx';
import { EditGroups } from './edit-groups.tsx';
import { openPage } from './page-editor.tsx';
import { previewQuery, publicSite, siteStatuses } from './site-data.ts';
import { aiBusy, dirty, domainFields, editor, saveWebsite, startFrom } from './studio-state.ts';
import { ThemesCard } from './themes-card.tsx';
import './studio.css';

const TYPING_PAUSE_MS = 600;
const TOKEN_RENEWAL_MS = 20 * MINUTE_MS;

/**
 * Builds the address from the editor's present values, so an effect that calls it runs again after
 * an edit. The slug is the typed one, else the saved one, else `preview`.
 */
function previewUrl(): string {
  const site = publicSite.data?.site;
  const {
    themeKey,
    primaryColor,
    secondaryColor,
    accentColor,
    backgroundColor,
    firmName,
    tagline,
    logoUrl,
    heroImageUrl,
  } = editor.value;
  const look = {
    themeKey: themeKey || 'counsel_hq',
    primaryColor,
    secondaryColor,
    accentColor,
    backgroundColor,
    firmName,
    tagline,
  };
  const query = previewQuery(site, { ...look, ...textsToSend({ logoUrl, heroImageUrl }) });
  return `${sitePath(domainFields.slug.value || site?.slug || 'preview')}?${query}`;
}

function PreviewFrame() {
  const address = useSignal('');
  useSignalEffect(() => {
    const next = previewUrl();
    // The first address is set without a pause, later ones after 600 ms. `peek` keeps the effect
    // from depending on the address it sets itself.
    const pause = setTimeout(() => (address.value = next), address.peek() ? TYPING_PAUSE_MS : 0);
    // Cancels the waiting address when another edit comes in, so a run of keystrokes loads the
    // frame once.
    return () => clearTimeout(pause);
  });
  // `previewUrl` takes its token from this resource, so a reload that brings another token gives
  // the frame a new address.
  usePolling(() => publicSite.reload({ quietly: true }), TOKEN_RENEWAL_MS);
  if (!address.value) return null;
  // A new frame for each address keeps the previews out of the browser's history.
  return (
    <iframe
      key={address.value}
      class="site-preview"
      title={lang('Firm site preview', 'Mwonekano wa tovuti')}
      src={address.value}
    />
  );
}

function Studio({ site }: { site: PublicSite | null | undefined }) {
  // The initializer runs once, during the first render and before the children read the editor. In
  // an effect it would come too late, and they would first draw the earlier contents.
  useState(() => startFrom(site));
  // A newer copy of the site replaces the one on show, unless that has been edited.
  useEffect(() => {
    if (!dirty.peek()) startFrom(site);
  }, [site]);
  useUnsavedGuard(() => dirty.value);
  const linkedPage = sectionQuery.value.get('page');
  // `void` discards the value, since what an effect returns is taken as its cleanup. Opening
  // depends on the page named in the address, so later renders with the same name don't open it
  // again.
  useEffect(() => void (linkedPage && may('diy.write') && openPage(linkedPage)), [linkedPage]);
  const preview = (
    <Card
      flush
      title={lang('Live preview', 'Mwonekano wa sasa')}
      description={lang(
        'Preview uses current editor colors and branding. Unsaved page copy may not appear until you save.',
        'Mwonekano unatumia rangi na chapa ulizochagua. Maandishi yasiyohifadhiwa huenda yasionekane hadi uhifadhi.',
      )}
    >
      {site ? (
        <PreviewFrame />
      ) : (
        <EmptyState icon={Globe}>
          {lang('Save the site once to see it here.', 'Hifadhi tovuti mara moja ili uione hapa.')}
        </EmptyState>
      )}
    </Card>
  );
  // Without the right to write, the preview is shown alone and the editing cards are not rendered.
  if (!may('diy.write')) return preview;
  return (
    <Grid align="start">
      <Stack gap="small">
        <ThemesCard />
        <AiPanel />
        <EditGroups />
      </Stack>
      {preview}
    </Grid>
  );
}

export function View() {
  useFresh(publicSite);
  // Undefined data means that nothing has loaded, and a save would then send the blank editor. A
  // loaded reply with no site still allows editing, which is how a first site gets saved.
  const mayEdit = may('diy.write') && publicSite.data !== undefined;
  const disabled = aiBusy.value;
  // The status comes from the editor's state, while the unsaved mark overrides its tone with a
  // warning.
  const { label, tone } = siteStatuses.look(domainFields.status.value);
  return (
    <Screen
      title={lang('Website', 'Tovuti')}
      badge={
        publicSite.data && (
          <Badge tone={dirty.value ? 'warning' : tone}>
            {dotted(label, dirty.value && lang('Unsaved', 'Haijahifadhiwa'))}
          </Badge>
        )
      }
      mainAction={
        mayEdit && {
          label: lang('Publish', 'Chapisha'),
          icon: Globe,
          disabled,
          run: () => saveWebsite({ publish: true }),
        }
      }
      moreActions={[
        mayEdit && { label: lang('Save & Apply', 'Hifadhi na Tumia'), icon: Save, disabled, run: () => saveWebsite() },
        mayEdit &&
          Boolean(publicSite.data?.site) && {
            label: lang('Preview', 'Tazama'),
            icon: Eye,
            // The address is built at the click, so it includes edits for which the frame is still
            // waiting out its pause.
            run: () => openExternal(location.origin + previewUrl()),
          },
      ]}
    >
      <Loaded resource={publicSite}>{({ site }) => <Studio site={site} />}</Loaded>
    </Screen>
  );
}
