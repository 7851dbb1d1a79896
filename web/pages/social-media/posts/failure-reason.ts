/*
 * Turns the raw text of a failed publish into a sentence the user can act on, in English and
 * Swahili. The causes are tried from the top and the first match ends the search, so their order
 * is part of the logic: the last entry takes any quoted `detail` or `message`, and would hide the
 * clearer reasons if it stood higher. A text that matches nothing is shown itself, cut short.
 */
import type { PublishJob } from '#contract/social-media/post.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';

/**
 * A function rather than a fixed text, so `lang` runs when the reason is needed and not when the
 * module loads. It takes no argument, yet fits `CAUSES`, which passes one.
 */
export const brandedCannotBePrivate = () =>
  lang('Branded content visibility cannot be set to private.', 'Maudhui ya udhamini hayawezi kuwa ya faragha.');

/**
 * Two TikTok codes share this reason: `spam_risk_too_many_posts` and `reached_active_user_cap`.
 */
export const tooManyTikTokPosts = () =>
  lang(
    "You can't make more TikTok posts right now. Try again later.",
    'Huwezi kuchapisha zaidi TikTok kwa sasa. Jaribu tena baadaye.',
  );

/** Tried in this order. A cause is handed what its pattern captured. */
const CAUSES: [pattern: RegExp, reason: (captured: string) => string][] = [
  [
    /credits[ -]depleted/i,
    () =>
      lang(
        `X API credits are used up. Top up at ${deployment.xDeveloperConsoleUrl}, then retry.`,
        `Salio la API ya X limeisha. Ongeza kwenye ${deployment.xDeveloperConsoleUrl}, kisha jaribu tena.`,
      ),
  ],
  [
    /not allowed to post a video longer than/i,
    () =>
      lang(
        'X refused the video: this X account can only post videos up to 2:20. Trim the video (or subscribe the account to X Premium) and retry X.',
        'X imekataa video: akaunti hii huchapisha video za hadi 2:20 tu. Ipunguze (au jiunge na X Premium) kisha jaribu tena.',
      ),
  ],
  [
    /:401:|token.*(?:expired|revoked|invalid)/i,
    () =>
      lang(
        'The account connection has expired. Reconnect it, then retry.',
        'Muda wa muunganisho wa akaunti umeisha. Iunganishe upya, kisha jaribu tena.',
      ),
  ],
  [
    /:429:/,
    () =>
      lang(
        'The platform is rate-limiting this account. Wait a few minutes, then retry.',
        'Mtandao umeizuia akaunti hii kwa muda. Subiri dakika chache, kisha jaribu tena.',
      ),
  ],
  [
    /"code":\s*(?:4|17|32|613)\b|Application request limit/,
    () =>
      lang(
        'Meta is rate-limiting Vexla for a few minutes. Wait a little, then retry.',
        'Meta imeizuia Vexla kwa dakika chache. Subiri kidogo, kisha jaribu tena.',
      ),
  ],
  [
    /^social_threads_container_timeout/,
    () =>
      lang(
        'Threads was still processing the video after 5 minutes. Retry Threads in a few minutes.',
        'Threads ilikuwa bado inachakata video baada ya dakika 5. Jaribu tena baada ya dakika chache.',
      ),
  ],
  [
    /^social_threads_container_(?:error|expired):(.*)$/,
    (detail) =>
      lang('Threads could not process the video', 'Threads imeshindwa kuchakata video') +
      (detail ? `: ${detail.slice(0, 200)}` : '.'),
  ],
  [
    /social_tiktok_privacy_required/,
    () =>
      lang(
        'Choose a TikTok privacy level before posting. Nothing is selected for you.',
        'Chagua kiwango cha faragha cha TikTok kabla ya kuchapisha.',
      ),
  ],
  [/social_tiktok_branded_content_cannot_be_private/, brandedCannotBePrivate],
  [
    /unaudited_client_can_only_post_to_private_accounts/,
    () =>
      lang(
        'TikTok is only accepting private posts from this app until the audit is approved. Choose Only me and post again.',
        'TikTok inapokea machapisho ya faragha tu kutoka programu hii hadi ukaguzi ukamilike. Chagua Mimi tu kisha chapisha tena.',
      ),
  ],
  [/spam_risk_too_many_posts|reached_active_user_cap/, tooManyTikTokPosts],
  [
    /social_tiktok_media_url_required/,
    () => lang('TikTok Direct Post needs a video file.', 'TikTok inahitaji faili la video.'),
  ],
  [
    /:network$/,
    () =>
      lang(
        'Could not reach the platform (network). Retry in a moment.',
        'Mtandao haukufikiwa. Jaribu tena baada ya muda mfupi.',
      ),
  ],
  [/"(?:detail|message)"\s*:\s*"([^"]{3,240})"/, (said) => said],
];

/** Why the network refused a post, in words; empty unless it did. */
export function smPublishFailureReason(job: PublishJob): string {
  // A job in another state gives an empty string even if it still carries an old reason, so
  // callers can test the result as a yes or no.
  if (job.status !== 'failed') return '';
  // The reason may come under either spelling. `||` also passes over an empty first one, which
  // `??` would keep.
  const text = job.failureReason || job.failure_reason || '';
  for (const [pattern, reason] of CAUSES) {
    // None of the patterns has the `g` flag, so `exec` starts at the beginning on each call. With
    // it, a shared pattern would remember its last position between jobs.
    const match = pattern.exec(text);
    // A pattern without a capturing group leaves `match[1]` undefined, hence the empty string.
    // `social_threads_container_error:bad codec` captures `bad codec` and ends as "Threads could
    // not process the video: bad codec".
    if (match) return reason(match[1] ?? '');
  }
  // An unknown text is shown up to 200 characters; the fixed sentence serves only when both fields
  // were empty.
  return text.slice(0, 200) || lang('The platform refused the post.', 'Mtandao umekataa chapisho.');
}
