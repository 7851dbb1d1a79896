/*
 * Shows texts and pictures that the platforms suggest for the draft's ad accounts, and puts one
 * into the ad at a click. Nothing is asked until the button is pressed; the reply is then kept in
 * the draft as `sug`, where no value means not asked yet and an empty list means nothing was
 * found. A text goes straight into the draft, while a picture must first be imported to get a
 * media id. Groups of platforms that are no longer targeted are hidden, not removed.
 */
import type { PlatformIdeas } from '#contract/ads-manager/ai-requests.ts';
import { lang, language } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { Button } from '#ui/actions/button.tsx';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { adsData } from '../../ads-data.ts';
import { answerOf } from '../../frame/failures.ts';
import { PlatformMark } from '../../frame/marks.tsx';
import { FormPart } from '../../frame/tick-chips.tsx';
import { addToLibrary } from '../../media/media-library.ts';
import { accountsOf, platformsOf } from '../draft/targets.ts';
import { type IdeaKind, takeIdea } from '../draft/words.ts';
import { chooseArrived, type Flow, type OfFlow } from '../flow.ts';

/**
 * Sets the order of the text buttons, and also which fields make a group worth showing.
 */
const KINDS: IdeaKind[] = ['headlines', 'descriptions', 'texts'];

async function askForIdeas(flow: Flow) {
  const { draft } = flow;
  const adAccountIds = accountsOf(draft).map(({ adAccountId }) => adAccountId);
  // The themes are the first five of `aiTerms`, which `compose` fills with the interests the AI
  // proposed, so ideas asked for after it can follow the same subject.
  const body = { adAccountIds, url: draft.url.trim(), language: language.value, themes: draft.aiTerms.slice(0, 5) };
  const reply = await answerOf(adsData.call('POST /ads-manager/ai/platform-assets', { body }));
  // Without a reply the earlier ideas stay. A reply without platforms is stored as an empty list,
  // so the note changes from the invitation to "nothing to suggest".
  if (reply) flow.change({ sug: reply.platforms ?? [] });
}

/**
 * Each tile holds its own run state, so the spinner replaces only the thumbnail that was clicked.
 * The address comes from outside and goes through `safeWebUrl` first; on null the image gets no
 * source.
 */
function PictureIdea({ flow, picture }: OfFlow & { picture: NonNullable<PlatformIdeas['images']>[number] }) {
  const { running, run } = useSingleRun();
  const { url, name = '', width, height } = picture;

  async function take() {
    // Kept from before the import, so `chooseArrived` gets the draft as it was at the click along
    // with the live flow.
    const { draft } = flow;
    const reply = await answerOf(adsData.call('POST /ads-manager/media/import', { body: { url } }), 'media');
    if (!reply?.media) return;
    addToLibrary([reply.media]);
    // Pictures picked per size belong to the earlier main media, so they are dropped, but only if
    // `chooseArrived` reports that the new picture was taken.
    if (chooseArrived(flow, draft, [reply.media.mediaId])) flow.change({ slot: {} });
  }

  return (
    <li class="ads-tile">
      <button type="button" title={`${name} ${width}×${height}`} onClick={() => run(take)}>
        <span class="ads-thumb">
          {running ? (
            <Spinner />
          ) : (
            <img src={safeWebUrl(url) ?? undefined} alt={name} loading="lazy" referrerPolicy="no-referrer" />
          )}
        </span>
        {picture.ai && <Badge tone="highlight">AI</Badge>}
      </button>
    </li>
  );
}

/**
 * Shortens only the label of a text: 70 characters stand in full, while 71 become the first 68 and
 * an ellipsis. The tooltip and `takeIdea` get the whole text.
 */
function IdeaGroup({ flow, ideas }: OfFlow & { ideas: PlatformIdeas }) {
  const { platform, images = [] } = ideas;
  // The limit of ten holds per kind, so 14 headlines and 3 descriptions give 13 buttons. The kind
  // travels with the text because `takeIdea` needs it to know where the text belongs.
  const texts = KINDS.flatMap((kind) => (ideas[kind] ?? []).slice(0, 10).map((text) => ({ kind, text })));
  return (
    <Stack gap="small">
      <Row>
        <PlatformMark platform={platform} />
        <strong>{ideas.accountName}</strong>
      </Row>
      <Row gap="tight">
        {texts.map(({ kind, text }) => (
          <button
            key={kind + text}
            type="button"
            class="flow-idea"
            title={text}
            onClick={() => flow.change(takeIdea(flow.draft, platform, kind, text))}
          >
            {text.length > 70 ? `${text.slice(0, 68)}…` : text}
          </button>
        ))}
      </Row>
      <ul class="ads-tiles is-small">
        {images.slice(0, 12).map((picture) => (
          <PictureIdea key={picture.url} flow={flow} picture={picture} />
        ))}
      </ul>
    </Stack>
  );
}

export function Ideas({ flow }: OfFlow) {
  const { sug } = flow.draft;
  const platforms = platformsOf(flow.draft);
  // Suggestions come from these two platforms, so an ad for others does not show the part at all.
  if (!platforms.includes('meta') && !platforms.includes('google')) return null;
  // An account without a picture or text would leave a bare heading, so it is left out.
  const groups = (sug ?? []).filter(
    (ideas) =>
      platforms.includes(ideas.platform) && (ideas.images?.length || KINDS.some((kind) => ideas[kind]?.length)),
  );
  // Shown only when no group is left, which can also happen after a reply whose platforms are no
  // longer targeted.
  const note = sug
    ? lang('Nothing to suggest for these accounts yet.', 'Bado hakuna mapendekezo kwa akaunti hizi.')
    : lang(
        "Google's suggested headlines for your page, Meta's text versions, and the pictures already in your ad accounts.",
        'Vichwa ambavyo Google inapendekeza, matoleo ya maandishi ya Meta, na picha zilizopo kwenye akaunti zako.',
      );
  return (
    <FormPart
      title={lang('Ideas from Google & Meta', 'Mawazo kutoka Google na Meta')}
      aside={
        <Button
          variant="link"
          size="small"
          busyLabel={lang('Asking the platforms…', 'Inauliza majukwaa…')}
          onClick={() => askForIdeas(flow)}
        >
          {sug ? lang('Refresh', 'Onyesha upya') : lang('Get ideas', 'Pata mawazo')}
        </Button>
      }
    >
      {groups.map((ideas, index) => (
        <IdeaGroup key={index} flow={flow} ideas={ideas} />
      ))}
      {groups.length === 0 && (
        <Text size="small" tone="neutral">
          {note}
        </Text>
      )}
    </FormPart>
  );
}
