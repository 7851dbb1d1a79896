/*
 * Renders the step where an ad gets its media, words and platform extras, with what appears
 * depending on the platforms of the draft's accounts. Everything reads from the shared flow: the
 * parts take the draft as it stands and write back through flow.change or through a field of the
 * flow. The list of pages shown for a Meta account is loaded from the server and kept per account.
 * Once it arrives, the page select makes sure the draft names a page from that list. Writing words
 * with AI goes through compose, which receives the same flow.
 */
import { Sparkles } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import type { AdAccount, MetaPage } from '#contract/ads-manager/account.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { adsData, perClient } from '../../ads-data.ts';
import { FormPart } from '../../frame/tick-chips.tsx';
import { callsToAction } from '../../preview/ad-mock-up.tsx';
import { BriefBox } from '../assist/brief-box.tsx';
import { aiIsWorking, compose } from '../assist/compose.ts';
import { Ideas } from '../assist/ideas.tsx';
import { SetUpList } from '../assist/set-up.tsx';
import { Sizes } from '../assist/sizes.tsx';
import type { Draft } from '../draft/draft.ts';
import { specsOf } from '../draft/media-fit.ts';
import { chooseMedia } from '../draft/slots.ts';
import { accountsOf, isCarousel, onlyPlatform } from '../draft/targets.ts';
import type { OfFlow } from '../flow.ts';
import { CarouselCards, MediaStrip, StoriesVersion } from './media-strip.tsx';
import { WordsEditor } from './words-editor.tsx';

/**
 * The keys are the option values held by the metaAi field, so renaming one changes what a draft
 * stores. Each pair gives the English label first, then the Swahili one.
 */
const metaFeatures = vocabulary({
  text_variations: ['Try versions of the text', 'Jaribu matoleo ya maandishi'],
  image_touchups: ['Touch up the picture', 'Boresha picha'],
  music: ['Add music', 'Ongeza muziki'],
});
const googleFeatures = vocabulary({
  text_assets: ['Write more headlines', 'Andika vichwa zaidi'],
  url_expansion: ['Pick the best page of the site', 'Chagua ukurasa bora wa tovuti'],
});

/**
 * Resources are kept outside the component because pagesOf is called while rendering; a new
 * resource on every render would lose the one already loading.
 */
const pagesByAccount = perClient(() => new Map<string, Resource<MetaPage[]>>());

/**
 * Looks for a resource under the ad account's id and creates one when there is none. An account
 * without a connectionId sends an empty string in the query.
 */
function pagesOf({ adAccountId, connectionId = '' }: AdAccount): Resource<MetaPage[]> {
  const query = { connectionId, adAccountId };
  const pages =
    pagesByAccount().get(adAccountId) ??
    createResource(() => adsData.rows('GET /ads-manager/meta/identity', 'pages?', { query }));
  pagesByAccount().set(adAccountId, pages);
  return pages;
}

function PageSelect({ flow, pages }: OfFlow & { pages: MetaPage[] }) {
  const { pageId } = flow.draft;

  // Writes page id, name and Instagram id in one change, so they describe the same page. An id
  // that is not in the list falls back to the first page: with pages A and B and a stored id of
  // '', A is chosen. With an empty list the three values become ''.
  function choose(wanted: string) {
    const page = pages.find((each) => each.pageId === wanted) ?? pages[0];
    flow.change({ pageId: page?.pageId ?? '', pageName: page?.name ?? '', igId: page?.instagram?.igUserId ?? '' });
  }

  // Checks the stored page when the select mounts and when another list arrives. This is what
  // fills the page in again after the campaign step has cleared it. A pick by hand does not rerun
  // it, as pageId is not a dependency.
  useEffect(() => choose(pageId), [pages]);
  const options = pages.map((page) => ({
    value: page.pageId ?? '',
    label: dotted(page.name, page.instagram?.username && `@${page.instagram.username}`),
  }));
  // An account with no pages shows no select at all.
  return (
    options.length > 0 && (
      <SelectField label={lang('Shown as', 'Linaonekana kama')} options={options} value={pageId} onChange={choose} />
    )
  );
}

function LayoutChoice({ flow }: OfFlow) {
  const { draft } = flow;
  // Switching the format keeps at most the first chosen item: ids [a, b, c] become [a], and an
  // empty choice stays empty. The media changes are spread after layout, so both land in the same
  // change.
  const choose = (layout: Draft['layout']) =>
    flow.change({ layout, ...chooseMedia(draft, draft.mediaIds.slice(0, 1)) });
  return (
    <RadioField<Draft['layout']>
      label={lang('Format', 'Muundo')}
      options={[
        { value: 'single', label: lang('One picture or video', 'Picha au video moja') },
        { value: 'carousel', label: lang('Carousel', 'Mfululizo wa kadi') },
      ]}
      value={draft.layout}
      onChange={choose}
    />
  );
}

export function AdStep({ flow }: OfFlow) {
  const { draft, fields } = flow;
  const platform = onlyPlatform(draft);
  // The button, page and AI fields need just one Meta account among the chosen ones, while the
  // format choice needs Meta to be the sole platform. With several Meta accounts, the pages come
  // from the first.
  const metaAccount = accountsOf(draft).find((account) => account.platform === 'meta');
  // Specs on the draft of which none remain after specsOf mean there is no media to choose, so the
  // strip is hidden. An empty draft.specs does not count as text only, and the strip stays.
  const isTextOnly = draft.specs.length > 0 && specsOf(draft).length === 0;
  return (
    <>
      <BriefBox flow={flow} folded />
      {platform === 'meta' && <LayoutChoice flow={flow} />}
      {!isTextOnly && <MediaStrip flow={flow} />}
      {isCarousel(draft) ? <CarouselCards flow={flow} /> : <Sizes flow={flow} />}
      {platform === 'meta' && !isCarousel(draft) && draft.mediaIds.length > 0 && <StoriesVersion flow={flow} />}
      <FormPart
        title={lang('Words', 'Maneno')}
        aside={
          <Button
            variant="link"
            size="small"
            icon={Sparkles}
            busyLabel={aiIsWorking(draft)}
            onClick={() => compose(flow, 'copy')}
          >
            {lang('Write with AI', 'Andika kwa AI')}
          </Button>
        }
      >
        <WordsEditor flow={flow} />
      </FormPart>
      {metaAccount && (
        <FormGrid>
          <SelectField label={lang('Button', 'Kitufe')} options={callsToAction.options()} field={fields.cta} />
          <Loaded resource={pagesOf(metaAccount)}>{(pages) => <PageSelect flow={flow} pages={pages} />}</Loaded>
          <CheckboxGroupField
            label={lang("Meta's AI may", 'AI ya Meta inaruhusiwa')}
            options={metaFeatures.options()}
            field={fields.metaAi}
          />
        </FormGrid>
      )}
      {accountsOf(draft).some((account) => account.platform === 'google') && (
        <CheckboxGroupField
          label={lang('Google may', 'Google inaruhusiwa')}
          options={googleFeatures.options()}
          field={fields.gAuto}
        />
      )}
      <Ideas flow={flow} />
      <SetUpList flow={flow} />
    </>
  );
}
