/*
 * Shows what came of submitting a draft. The overall outcome sets the title, tone and explanation,
 * while each campaign gets a row whose text is worked out from its own result. Joining the budgets
 * and the AI set-up are reported apart, since either can fail although the campaigns were made.
 * The buttons depend on whether at least one campaign was created.
 */
import { CircleCheck, CircleDashed } from 'lucide-preact';
import type { SetUpResult } from '#contract/ads-manager/ai-requests.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { friendlyError } from '../../frame/failures.ts';
import { PlatformMark } from '../../frame/marks.tsx';
import { FormPart } from '../../frame/tick-chips.tsx';
import { whyNotBuilt } from '../../funnels/journey-reasons.ts';
import { type Outcome, outcomeOf, type TargetResult } from './outcome.ts';
import { targetName } from './plan-rules.ts';
import type { Submitted } from './submit.ts';

/**
 * English, Swahili and the tone of the notice. The labels serve both as the title of the dialog
 * and as the text of a single row, so they must read well in both places.
 */
const titles = vocabulary<Outcome>({
  live: ['Published', 'Limechapishwa', 'success'],
  paused: ['Published, but paused', 'Limechapishwa, ila limesitishwa', 'warning'],
  queued: ['Queued', 'Liko foleni', 'info'],
  draft: ['Saved as a draft', 'Rasimu imehifadhiwa', 'info'],
  partial: ['Partly published', 'Limechapishwa kwa sehemu', 'warning'],
  approval: ['Sent for approval', 'Limetumwa kuidhinishwa', 'info'],
  unanswered: ['No answer came', 'Hakuna jibu lililofika', 'warning'],
  launchFailed: ['Not published', 'Halijachapishwa', 'danger'],
});

/**
 * A new outcome needs words here as well as in `titles`. 'unanswered' is kept apart from
 * 'launchFailed' because only the latter may say that the ad is not running.
 */
const explanations = vocabulary<Outcome>({
  live: ['The platform reviews your ad, and then it runs.', 'Jukwaa litakagua tangazo lako, kisha litaanza.'],
  paused: [
    'Its campaign is paused. The ad runs once you turn the campaign on.',
    'Kampeni yake imesitishwa. Tangazo litaanza ukiiwasha kampeni.',
  ],
  queued: [
    'Live publishing is switched off, so nothing was sent to the platform.',
    'Uchapishaji umezimwa, hivyo hakuna kilichotumwa jukwaani.',
  ],
  draft: ['Nothing is spent until you publish it.', 'Hakuna kinachotumika hadi uchapishe.'],
  partial: [
    'Some campaigns did not start. Each says why below.',
    'Baadhi ya kampeni hazikuanza. Sababu ziko hapa chini.',
  ],
  approval: ['Waiting for the client to approve this campaign.', 'Inasubiri mteja aidhinishe kampeni hii.'],
  unanswered: [
    'The ad may be running all the same. Look at its campaign before you publish again.',
    'Huenda tangazo limeanza. Angalia kampeni yake kabla ya kuchapisha tena.',
  ],
  launchFailed: [
    'This ad is not running. Nothing that you entered is lost.',
    'Tangazo hili halijaanza. Ulichoandika hakijapotea.',
  ],
});

/**
 * A campaign is first made and then, if asked for, launched. The text comes from the last stage
 * that was reached.
 */
function resultText(result: TargetResult): string {
  const { made, launched } = result;
  // Without a campaign there is nothing to launch, so the reason for that failure is the whole
  // text.
  if (!made.ok) return friendlyError(made);
  // A list of one puts the row through the same rule as a whole submission. The second argument
  // tells whether a launch was tried for this campaign.
  const outcome = outcomeOf([result], Boolean(launched));
  // The campaign exists although its launch failed, so the row reads "Saved as a draft" followed
  // by the reason. A failed launch with another outcome, such as no answer, shows only that
  // outcome's label.
  return launched && !launched.ok && outcome === 'launchFailed'
    ? `${titles.label('draft')} · ${friendlyError(launched)}`
    : titles.label(outcome);
}

/**
 * Any kind other than these two is shown as an automation, so a new kind needs a line of its own.
 */
function kindName(kind: string): string {
  if (kind === 'audience') return lang('Audience', 'Hadhira');
  return kind === 'funnel' ? lang('Funnel', 'Mfumo wa mauzo') : lang('Automation', 'Kanuni');
}

function SetUpResults({ results = [] }: { results?: SetUpResult[] }) {
  // Returns nothing for a missing or empty list, to avoid a heading with no rows under it.
  if (results.length === 0) return null;
  return (
    <FormPart title={lang('AI set-up', 'Maandalizi ya AI')}>
      <ItemList>
        {results.map(({ name, kind, ok, error = '' }, index) => (
          <Item
            key={index}
            leading={ok ? <CircleCheck size={18} color="var(--success)" /> : <CircleDashed size={18} />}
            title={name}
            detail={`${kindName(kind)} · ${ok ? lang('created', 'imeundwa') : whyNotBuilt(error)}`}
          />
        ))}
      </ItemList>
    </FormPart>
  );
}

export function FinishedPage({
  submitted,
  close,
  onRetry,
}: {
  submitted: Submitted;
  close: () => void;
  /**
   * Used only when no campaign was created.
   */
  onRetry: () => void;
}) {
  const { outcome, results, isNew, pool, setUp } = submitted;
  // The first campaign that was made, in the order of the results: if the first of three failed,
  // this is the second. It is undefined when none was made, which is what the footer tests.
  const [campaignId] = results.flatMap(({ made }) => (made.ok ? made.data.campaignId : []));

  // Loads the campaign sheet only when it is wanted. The loading comes before `close`, so the page
  // stays in view meanwhile and does not vanish if the loading fails.
  async function openCampaign(id: string) {
    const { openCampaignSheet } = await import('../../campaigns/campaign-sheet.tsx');
    // Closed before the other sheet opens, so that the two do not lie on top of each other.
    close();
    void openCampaignSheet(id);
  }

  // Once one campaign exists there is no way back to the form from here, even if its launch or the
  // other campaigns failed. The button to open it appears only for a new campaign, and leads to
  // the first one made.
  const footer = campaignId ? (
    <>
      {isNew && <Button onClick={() => openCampaign(campaignId)}>{lang('Open campaign', 'Fungua kampeni')}</Button>}
      <Button variant="primary" onClick={() => close()}>
        {lang('Done', 'Nimemaliza')}
      </Button>
    </>
  ) : (
    <Button variant="primary" onClick={onRetry}>
      {WORDS.back()}
    </Button>
  );

  // A missing `pool` or `setUp` shows nothing, and a pool that was joined is not mentioned either.
  // The set-up can fail as a whole, which gives a warning, or be answered, in which case its parts
  // are listed with their own results.
  return (
    <Dialog title={titles.label(outcome)} footer={footer}>
      <Stack>
        <Notice tone={titles.look(outcome).tone}>{explanations.label(outcome)}</Notice>
        <ItemList>
          {results.map((result, index) => (
            <Item
              key={index}
              leading={<PlatformMark platform={result.target.platform} />}
              title={targetName(result.target)}
              detail={resultText(result)}
            />
          ))}
        </ItemList>
        {pool && !pool.ok && (
          <Notice
            tone="warning"
            title={lang(
              'The campaigns were not joined in one budget pool',
              'Kampeni hazikuunganishwa kwenye bajeti moja',
            )}
          >
            {lang('Each keeps its own budget.', 'Kila moja inabaki na bajeti yake.')} {friendlyError(pool)}
          </Notice>
        )}
        {setUp && !setUp.ok && (
          <Notice tone="warning" title={lang('The AI set-up was not created', 'Maandalizi ya AI hayakuundwa')}>
            {friendlyError(setUp)}
          </Notice>
        )}
        {setUp?.ok && <SetUpResults results={setUp.data.results} />}
      </Stack>
    </Dialog>
  );
}
