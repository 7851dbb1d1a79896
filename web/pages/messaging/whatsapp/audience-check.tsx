/*
 * Asks the server to check a campaign's audience and draws the answer. checkAudience makes the
 * request, and AudienceCheck lays out the counts by verdict, the sending allowance, the expected
 * duration, the number's quality and the template. The parts are independent props, so a caller
 * holding only some of them, such as the counts from a refused send, can use the same component.
 */
import type { AudienceCounts, CampaignCheck, Headroom } from '#contract/messaging/whatsapp-campaign-requests.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { messagingChecks } from '#features/messaging-data.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * A limit above this is worded as no daily limit instead of being printed as a huge number; a
 * limit of exactly this value is still printed.
 */
const UNLIMITED_ABOVE = 1_000_000_000;

/**
 * The keys double as the names under which the counts are read, so a verdict without an entry here
 * is never shown.
 */
const verdicts = vocabulary({
  eligible: ['Will receive it', 'Watapokea', 'success'],
  no_opt_in: ['Never wrote to you (no opt-in)', 'Hawajawahi kukuandikia (bila ridhaa)', 'warning'],
  opted_out: ['Asked to stop', 'Waliomba kuacha', 'danger'],
  marketing_frequency_cap: ['Messaged in the last 24h', 'Walitumiwa ndani ya saa 24', 'warning'],
  duplicate: ['Same number twice', 'Namba imejirudia', 'neutral'],
  invalid_phone: ['Unusable number', 'Namba isiyotumika', 'neutral'],
});

export const previewFailed = () => lang('Preview failed', 'Imeshindwa kukagua');

export function checkAudience(campaignId: string) {
  return messagingChecks.call('POST /whatsapp/campaigns/:campaignId/preview', { params: { campaignId } });
}

function Counts({ counts }: { counts: AudienceCounts }) {
  // The eligible row stays even at zero, because nobody receiving the campaign is itself an
  // answer. Other verdicts need a count above zero: eligible 40, opted_out 2 and duplicate 0 give
  // two rows, and empty counts give a single row reading 0.
  const shown = verdicts.values.filter((verdict) => verdict === 'eligible' || counts[verdict]);
  return (
    <Facts
      layout="rows"
      facts={shown.map((verdict) => ({ ...verdicts.look(verdict), value: String(counts[verdict] ?? 0) }))}
    />
  );
}

function allowanceText({ dailyLimit, usedToday, remainingToday }: Headroom): string {
  // Null is tested first and means no limit, the same wording as a limit above UNLIMITED_ABOVE.
  const limit =
    dailyLimit === null || dailyLimit > UNLIMITED_ABOVE
      ? lang('no daily limit', 'bila kikomo cha siku')
      : formatNumber(dailyLimit) + lang(' per day', ' kwa siku');
  // With a limit of 250, 40 used and 210 remaining, the parts are the 250 per day, the 40 already
  // sent and the 210 left. With nothing used the middle part is false and there is no count to
  // show.
  return dotted(
    lang('WhatsApp allows this number ', 'WhatsApp inaruhusu namba hii ') + limit,
    usedToday > 0 && formatNumber(usedToday) + lang(' already sent today', ' zimeshatumwa leo'),
    formatNumber(remainingToday) + lang(' left today', ' zimebaki leo'),
  );
}

function QualityWarning({ quality }: Pick<CampaignCheck, 'quality'>) {
  // Tested before the rating, so a number barred from marketing gets the stronger notice and never
  // both.
  if (quality?.blocksMarketing) {
    return (
      <Notice tone="danger">
        {lang(
          "This number's quality rating is RED. Meta is already limiting it, so marketing campaigns are blocked until it recovers.",
          'Ubora wa namba hii ni NYEKUNDU. Meta tayari inaiwekea kikomo, hivyo kampeni za masoko zimezuiwa hadi itakapoimarika.',
        )}
      </Notice>
    );
  }
  // A missing quality also ends here, as undefined is not YELLOW.
  if (quality?.rating !== 'YELLOW') return null;
  return (
    <Notice tone="warning">
      {lang(
        'Quality rating is YELLOW — send carefully, and expect Meta to watch this number.',
        'Ubora ni NJANO — tuma kwa uangalifu; Meta itaifuatilia namba hii.',
      )}
    </Notice>
  );
}

/** Who will get a campaign, who will not and why, and how fast it can go. It draws whichever parts it is given. */
export function AudienceCheck({ valid, error, counts, headroom, quality, template }: CampaignCheck) {
  // The error needs valid to be exactly false, so a caller that leaves valid out shows none.
  // Missing counts are drawn as an empty set, which still gives the eligible row. The quality
  // notice is drawn only together with the headroom, and the duration only when it is longer than
  // one day.
  return (
    <Stack gap="small" class="audience-check">
      {valid === false && error && <Notice tone="danger">{error}</Notice>}
      <Counts counts={counts ?? {}} />
      {headroom && <p class="muted">{allowanceText(headroom)}</p>}
      {headroom && headroom.estimatedDays > 1 && (
        <p class="muted">
          {lang(
            `This campaign will finish in about ${counted(headroom.estimatedDays, 'day')} — it pauses when the daily limit is reached and carries on the next day.`,
            `Kampeni hii itaisha kwa takriban siku ${headroom.estimatedDays} — husimama kikomo cha siku kikifikiwa na kuendelea siku inayofuata.`,
          )}
        </p>
      )}
      {headroom && <QualityWarning quality={quality} />}
      {template && (
        <p class="muted">{lang('Template ', 'Kiolezo ') + dotted(template.name, template.status, template.category)}</p>
      )}
    </Stack>
  );
}
