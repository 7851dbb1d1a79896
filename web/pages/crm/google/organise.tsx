/*
 * Asks the server to analyse the Google contacts and shows what comes back. The organise function
 * stores the reply in the shared analysis signal, from which AnalysisCard draws the summary tiles
 * and the suggested audiences. The tiles write to the same chosen signals that filter the contact
 * list, and each suggestion can be edited in the smart group builder or created directly. Outcomes
 * of both the analysis and the creation end up in the shared status line.
 */
import type { BookAnalysis, BookStats, SuggestedGroup } from '#contract/crm/group-requests.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { crmData } from '#features/crm-data.ts';
import { failedWith } from '#features/messaging-data.ts';
import type { Status } from '#features/status-line.tsx';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { openSmartGroupBuilder } from '../openers.ts';
import { analysis, chosen, googleContacts, status } from './google-state.ts';

/**
 * Counted in characters of the warning, so that a long one does not swamp the status line.
 */
const LONGEST_WARNING = 90;

/**
 * A warning does not mean failure: the contacts are still classified, so the tone is only softened
 * and the reason is quoted. Missing suggestions count as zero audiences.
 */
function outcomeOf({ analyzed, aiWarning, suggestedGroups = [] }: BookAnalysis): Status {
  const { length } = suggestedGroups;
  if (!aiWarning) {
    return {
      tone: 'success',
      text: lang(
        `Done — all ${counted(analyzed, 'contact')} classified and ${counted(length, 'audience')} suggested.`,
        `Tayari — anwani zote ${analyzed} zimepangwa na makundi ${length} yamependekezwa.`,
      ),
    };
  }
  const reason = aiWarning.slice(0, LONGEST_WARNING);
  return {
    tone: 'warning',
    text: lang(
      `Classified all ${counted(analyzed, 'contact')}. The AI model was unavailable (${reason}), so the suggested groups below are rule-based.`,
      `Anwani zote ${analyzed} zimepangwa. AI haikupatikana (${reason}), hivyo makundi yaliyopendekezwa yametokana na masharti.`,
    ),
  };
}

/**
 * Expects to be run through reportOn, which supplies tell and receives the final status. A failed
 * reply becomes a danger status instead of an exception.
 */
export async function organise(tell: (text: string) => void): Promise<Status> {
  const count = googleContacts.data?.length ?? 0;
  tell(
    lang(
      `Analyzing all ${counted(count, 'contact')} and drafting audiences… this takes 15-30 seconds.`,
      `Inachambua anwani zote ${count} na kuandaa makundi… huchukua sekunde 15-30.`,
    ),
  );
  const instruction = await vxPrompt(
    lang(
      'Optional: what should the groups focus on?\n\nExamples:\n- "Group by the service they bought"\n- "Separate business contacts from family"\n- "Find contacts I can email"\n\nLeave empty for a general analysis:',
      'Hiari: makundi yazingatie nini?\n\nMifano:\n- "Panga kwa huduma waliyonunua"\n- "Tenganisha anwani za biashara na familia"\n- "Tafuta ninaoweza kuwatumia barua pepe"\n\nAcha wazi kwa uchambuzi wa jumla:',
    ),
  );
  // The body always carries a text instruction; an absent answer is sent as an empty one, which
  // the prompt describes as a general analysis.
  const reply = await crmData.call('POST /crm/contacts/ai-organize', { body: { instruction: instruction ?? '' } });
  if (!reply.ok)
    return {
      tone: 'danger',
      text: failureText(reply, failedWith({ opening: lang('AI analysis failed: ', 'AI imeshindwa kuchambua: ') })),
    };
  // Set only after a successful reply, so a failed attempt leaves the earlier analysis, its badges
  // and its suggestions on screen.
  analysis.value = reply.data;
  return outcomeOf(reply.data);
}

/**
 * Turns one suggestion into a smart group. The suggested name is the starting value of the
 * question, and the suggestion's filters are sent along unchanged, so the user decides on the name
 * only.
 */
async function createSuggested({
  name: suggested,
  matchedCount,
  explanation = '',
  filters,
}: SuggestedGroup): Promise<void> {
  const question = lang(
    `Create a smart group from "${suggested}" (${counted(matchedCount, 'contact')}).\n\n${explanation}\n\nGroup name:`,
    `Unda kundi mahiri kutoka "${suggested}" (anwani ${matchedCount}).\n\n${explanation}\n\nJina la kundi:`,
  );
  const failed = lang('Could not create group', 'Imeshindwa kuunda kundi');
  const created = await askAndSend({
    question,
    value: suggested,
    // Receives the name as the user answered it, which may differ from the suggested one.
    request: (targetGroupName) =>
      crmData.call('POST /crm/contact-groups/from-filter', { body: { targetGroupName, filters } }),
    failure: { opening: `${failed}: `, fallback: lang('Error', 'Hitilafu'), unreachable: failed },
  });
  // Nothing was created, so the status line keeps its earlier text.
  if (!created) return;
  // The name in the reply comes before the typed one, so the message shows what was stored if the
  // server returns it. A reply without a count reads as zero contacts.
  const { targetGroupName = created.answer, memberCount = 0 } = created.data;
  status.value = {
    tone: 'success',
    text: lang(
      `Created "${targetGroupName}" with ${counted(memberCount, 'contact')}. It will keep adding matching contacts automatically.`,
      `"${targetGroupName}" limeundwa likiwa na anwani ${memberCount}. Litaendelea kuongeza anwani zinazolingana.`,
    ),
  };
}

/**
 * Shows the totals as tiles that double as filter switches. The counts come from the stats of the
 * analysis, not from the rows now in the list, so filtering does not change them.
 */
function Summary({ stats }: { stats: BookStats }) {
  const { quality, category, special } = chosen;
  // Each entry holds label, count, tone, the signal to set and the value to set it to. The values
  // must equal the option keys used by the list's filters, or a click would select nothing. The as
  // const keeps the entries as tuples, so each position retains its own type when destructured.
  const tiles = [
    [lang('High Quality', 'Ubora wa Juu'), stats.highQuality, 'success', quality, 'high'],
    [lang('Medium', 'Wastani'), stats.mediumQuality, 'warning', quality, 'medium'],
    [lang('Low Quality', 'Ubora wa Chini'), stats.lowQuality, 'danger', quality, 'low'],
    [lang('Business', 'Biashara'), stats.business, 'info', category, 'business'],
    [lang('Personal', 'Binafsi'), stats.personal, 'neutral', category, 'personal'],
    [lang('First Name Only', 'Jina Moja Tu'), stats.firstNameOnly, 'warning', special, 'first-name-only'],
    [lang('Likely Relatives', 'Huenda ni Ndugu'), stats.likelyRelative, 'danger', special, 'likely-relative'],
  ] as const;
  // Takes the first domain as it comes, without sorting. An absent or empty list leaves top
  // undefined, which drops the domain text.
  const [top] = stats.topEmailDomains ?? [];
  // A second click on a tile clears its filter. Tiles with the same signal replace one another:
  // High sets quality to "high", Low then changes it to "low", and Low again sets it to "".
  // Category and special are untouched by this, so one tile of each kind can be selected together.
  return (
    <>
      <KpiStrip compact>
        {tiles.map(([label, count, tone, filter, value]) => (
          <KpiCard
            label={label}
            value={count}
            tone={tone}
            selected={filter.value === value}
            onClick={() => (filter.value = filter.value === value ? '' : value)}
          />
        ))}
      </KpiStrip>
      <p class="muted">
        {dotted(
          lang(`${stats.withPhone} with phone`, `${stats.withPhone} zina simu`),
          lang(`${stats.withEmail} with email`, `${stats.withEmail} zina barua pepe`),
          lang(`${stats.withCompany} with company`, `${stats.withCompany} zina kampuni`),
          top && `${lang('top domain', 'kikoa kikuu')} ${top.domain} (${top.count})`,
        )}
      </p>
    </>
  );
}

export function AnalysisCard() {
  // Before the first successful analysis there is nothing to show, so the card takes no space.
  if (!analysis.value) return null;
  const { stats, suggestedGroups = [], sandboxNote } = analysis.value;
  // The stats may be missing from a reply, in which case the audiences appear without the tiles.
  return (
    <Card
      id="gc-ai-results"
      title={lang('Your contact book, organised', 'Kitabu chako cha anwani, kimepangwa')}
      description={sandboxNote}
    >
      {stats && <Summary stats={stats} />}
      <ItemList label={lang('Suggested audiences', 'Makundi yaliyopendekezwa')}>
        {suggestedGroups.map((audience) => (
          <Item
            title={dotted(audience.name, CRM_WORDS.contacts(audience.matchedCount))}
            detail={audience.explanation}
            trailing={
              <Row gap="tight" wrap={false}>
                <Button size="small" variant="ghost" onClick={() => openSmartGroupBuilder(audience)}>
                  {WORDS.edit()}
                </Button>
                <Button size="small" onClick={() => createSuggested(audience)}>
                  {lang('Create', 'Unda')}
                </Button>
              </Row>
            }
          />
        ))}
      </ItemList>
    </Card>
  );
}
