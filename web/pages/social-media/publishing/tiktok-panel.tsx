/*
 * Gathers what TikTok requires of a post and draws the panel where the user supplies it. The hook
 * reads the first TikTok account's settings and the length of the video, and combines them with
 * the shared choices signal into one gate text that says what still stands in the way. The panel
 * shows that text under the form, and the form writes back to the same signal, so each edit works
 * out the gate anew. When the sheet is submitted, it takes the finished options from the hook's
 * result, or asks it for the problem of a draft.
 */
import type { Signal } from '@preact/signals';
import type { SocialConnection } from '#contract/social-media/connection.ts';
import type { TikTokCreator } from '#contract/social-media/post.ts';
import { deployment } from '#core/deployment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { smVideoDurationSeconds } from '../media/media-rules.ts';
import { brandedCannotBePrivate } from '../posts/failure-reason.ts';
import { scope, socialData } from '../social-data.ts';
import { choicesProblem, ONLY_ME, type TikTokChoices, tikTokGate, tikTokPostOf, withChoice } from './tiktok-rules.ts';
import './publishing.css';

/**
 * The keys are TikTok's own names for the levels and are sent back unchanged; only the labels are
 * translated.
 */
const privacyLevels = vocabulary({
  PUBLIC_TO_EVERYONE: ['Everyone', 'Kila mtu'],
  MUTUAL_FOLLOW_FRIENDS: ['Friends', 'Marafiki'],
  FOLLOWER_OF_CREATOR: ['Followers', 'Wafuasi'],
  SELF_ONLY: ['Only me', 'Mimi tu'],
});

/** What TikTok asks of a post to these targets. With several TikTok accounts, the first one's settings count. */
export function useTikTok(
  targets: readonly SocialConnection[],
  video: string | undefined,
  choices: Signal<TikTokChoices>,
) {
  const connectionId = targets.find(({ provider }) => provider === 'tiktok')?.connectionId;
  // Empty without a TikTok target, so no video is measured for other networks. As the dependency
  // of the length below, it has a replaced video measured again.
  const measured = connectionId && video;
  // Read again when the first TikTok account changes. Without one it succeeds with nothing and
  // makes no request.
  const creator = useResource<TikTokCreator | undefined>(async () => {
    if (!connectionId) return succeed(undefined);
    return socialData.call('GET /social-media/connections/:connectionId/tiktok-creator', {
      params: { connectionId },
      query: scope(),
    });
  }, [connectionId]);
  // Until the answer is there the data is undefined, which the gate takes as still measuring. Null
  // means no length is known, and the gate then lets the video through. With a maximum of 60, a
  // length of 61 is refused and 60 passes.
  const length = useResource(async () => succeed(measured ? await smVideoDurationSeconds(measured) : null), [measured]);
  return {
    isTarget: connectionId !== undefined,
    creator,
    choices,
    hasVideo: video !== undefined,
    gate: connectionId ? tikTokGate(creator.data, choices.value, video ? { seconds: length.data } : undefined) : '',
    /** Where the levels can't be read, the draft does without. */
    async draftProblem(): Promise<string> {
      // Waits for the settings instead of using what is there, since a draft may be saved before
      // they have arrived.
      const read = await creator.load();
      return read.ok && read.data?.privacyLevels.length ? choicesProblem(read.data, choices.value) : '';
    },
    // A function, so that the choices are taken at the moment of submitting. It gives undefined
    // while the chosen level isn't among those the account offers.
    options: () => tikTokPostOf(creator.data, choices.value),
  };
}

export type TikTok = ReturnType<typeof useTikTok>;
/**
 * Leaves the yes-or-no choices, so that a checkbox can't be tied to the privacy level, which is a
 * string.
 */
type Tick = Exclude<keyof TikTokChoices, 'privacy'>;

function Declaration({ branded }: { branded: boolean }) {
  const link = (href: string, text: string) => (
    <a href={href} target="_blank" rel="noopener noreferrer">
      {text}
    </a>
  );
  return (
    <p class="muted">
      {lang("By posting, you agree to TikTok's ", 'Kwa kuchapisha, unakubali masharti ya TikTok: ')}
      {branded && link(deployment.tikTokBrandedPolicyUrl, 'Branded Content Policy')}
      {branded && lang(' and ', ' na ')}
      {link(deployment.tikTokMusicPolicyUrl, 'Music Usage Confirmation')}.
    </p>
  );
}

/**
 * Branded content decides the label even when the user's own brand is ticked too. With neither
 * ticked the line is empty.
 */
function labelLine({ organic, branded }: TikTokChoices): string {
  if (branded)
    return lang(
      "Your photo/video will be labeled as 'Paid partnership'.",
      "Picha au video yako itaandikwa 'Paid partnership'.",
    );
  return organic
    ? lang(
        "Your photo/video will be labeled as 'Promotional content'.",
        "Picha au video yako itaandikwa 'Promotional content'.",
      )
    : '';
}

function Choices({ creator, choices }: { creator: TikTokCreator; choices: Signal<TikTokChoices> }) {
  const { privacy, commercial, branded } = choices.value;
  // Every edit goes through withChoice, which keeps the choices consistent: unticking the
  // commercial disclosure, for example, also clears both kinds of brand.
  const choose = (change: Partial<TikTokChoices>) => (choices.value = withChoice(choices.value, change));
  const tick = (name: Tick) => ({ value: choices.value[name], onChange: (on: boolean) => choose({ [name]: on }) });
  // A locked box may still show a tick that was made for another account. It has no effect,
  // because the options disable whatever the account has turned off.
  const interaction = (name: Tick, label: string, isLocked = false) => (
    <CheckboxField
      {...tick(name)}
      label={label}
      disabled={isLocked}
      hint={isLocked && lang('Turned off for this account', 'Imezimwa kwa akaunti hii')}
    />
  );
  // "Only me" and branded content shut each other out: choosing one disables the other until it is
  // undone, and the hint under the level explains why.
  return (
    <>
      <SelectField
        label={lang('Who can view this video', 'Nani anaweza kuona video hii')}
        placeholder={lang('Choose…', 'Chagua…')}
        options={creator.privacyLevels.map((value) => ({
          value,
          label: privacyLevels.label(value),
          disabled: value === ONLY_ME && branded,
        }))}
        value={privacy}
        onChange={(level: string) => choose({ privacy: level })}
        hint={(branded || privacy === ONLY_ME) && brandedCannotBePrivate()}
      />
      <Row align="start" gap="medium">
        {interaction('comment', lang('Allow Comment', 'Ruhusu maoni'), creator.commentDisabled)}
        {interaction('duet', lang('Allow Duet', 'Ruhusu Duet'), creator.duetDisabled)}
        {interaction('stitch', lang('Allow Stitch', 'Ruhusu Stitch'), creator.stitchDisabled)}
      </Row>
      <CheckboxField
        {...tick('commercial')}
        label={lang('Disclose commercial content', 'Taja kuwa ni maudhui ya biashara')}
      />
      {commercial && (
        <Row gap="medium">
          <CheckboxField {...tick('organic')} label={lang('Your brand', 'Chapa yako')} />
          <CheckboxField
            {...tick('branded')}
            label={lang('Branded content', 'Maudhui ya udhamini')}
            disabled={privacy === ONLY_ME}
          />
          <Text size="small">{labelLine(choices.value)}</Text>
        </Row>
      )}
      <Declaration branded={branded} />
    </>
  );
}

export function TikTokPanel({ tikTok, title }: { tikTok: TikTok; title: string }) {
  if (!tikTok.isTarget) return null;
  // The cut at 120 characters affects only this preview. An empty title gives way to a request for
  // one.
  const preview = dotted(
    title.slice(0, 120) ||
      lang(
        'Add a title above. It is sent as the TikTok video title.',
        'Andika kichwa hapo juu. Kitatumwa kama kichwa cha video ya TikTok.',
      ),
    tikTok.hasVideo
      ? lang('Video attached', 'Video imeambatishwa')
      : lang('No video attached yet', 'Bado hakuna video'),
  );
  // The gate doubles as the loading text, since it speaks of loading as long as there are no
  // settings. Once they are loaded, the same text becomes the warning under the choices, and an
  // empty one shows nothing.
  return (
    <Card class="tiktok-panel" title="TikTok Direct Post" description={preview}>
      <Loaded resource={tikTok.creator} loading={tikTok.gate}>
        {(creator) => (
          <Stack gap="small">
            {creator && <Choices creator={creator} choices={tikTok.choices} />}
            {tikTok.gate && <Notice tone="warning">{tikTok.gate}</Notice>}
          </Stack>
        )}
      </Loaded>
    </Card>
  );
}
