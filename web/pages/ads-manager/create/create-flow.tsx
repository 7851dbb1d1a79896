/*
 * Opens a dialog that leads through campaign, ad set and ad to a review page, then saves or
 * publishes the draft. `CreateFlow` loads the accounts and campaign data into one `Flow` object,
 * and `FlowSheet` runs all pages over it. Going forward or submitting must first pass the checks
 * of the steps so far, and each change of page saves the draft. After a submit the finished page
 * takes the place of the form, and a retry brings the form back.
 */
import { type Signal, useSignal } from '@preact/signals';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard, useDialog } from '#ui/overlay/open-dialog.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { accounts } from '../ads-data.ts';
import { campaignTree } from '../campaigns/campaign-tree.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { PlatformMark } from '../frame/marks.tsx';
import { SwipeHandle } from '../frame/swipe-handle.tsx';
import { mediaLibrary, mediaSpecs } from '../media/media-library.ts';
import type { FlowOptions, LoadedDraft } from './draft/draft.ts';
import { adSetWord } from './draft/goals.ts';
import { FIRST_STEPS, type Step, stepProblem } from './draft/step-checks.ts';
import { isPooled, onlyPlatform, platformsOf, targetsOf } from './draft/targets.ts';
import { findLeftDraft, type Flow, type OfFlow, startFlow } from './flow.ts';
import { FinishedPage } from './review/finished-page.tsx';
import { LivePreview } from './review/live-preview.tsx';
import { LivePlan, Plan } from './review/plan.tsx';
import { type Submitted, submitDraft } from './review/submit.ts';
import { AdSetStep } from './steps/ad-set-step.tsx';
import { AdStep } from './steps/ad-step.tsx';
import { CampaignStep } from './steps/campaign-step.tsx';
import { WORDS_ID } from './steps/words-editor.tsx';
import './create-flow.css';

/**
 * Comes after the three steps but is no `Step`: it has no check of its own, and being there makes
 * all the steps before it due.
 */
const REVIEW = 4;
const STEPS: Step[] = [1, 2, 3];

type Sending = 'publish' | 'save';
type Side = 'write' | 'preview';

function contextLine(draft: LoadedDraft): string | undefined {
  // An ad for an existing campaign shows where it will go, such as "Spring › Women", or only
  // "Spring" when no ad set is chosen.
  if (draft.campaign) return [draft.campaign.name, draft.adSet?.name].filter(Boolean).join(' › ');
  if (!isPooled(draft)) return undefined;
  // Two platforms give "One budget across 2 platforms", while one platform with three campaigns
  // counts the campaigns instead.
  const [platforms, campaigns] = [platformsOf(draft).length, targetsOf(draft).length];
  return platforms > 1
    ? lang(`One budget across ${platforms} platforms`, `Bajeti moja kwa majukwaa ${platforms}`)
    : lang(`One budget across ${counted(campaigns, 'campaign')}`, `Bajeti moja kwa kampeni ${campaigns}`);
}

function ContextLine({ draft }: { draft: LoadedDraft }) {
  const line = contextLine(draft);
  if (!line) return null;
  return (
    <Row gap="tight">
      {platformsOf(draft).map((platform) => (
        <PlatformMark key={platform} platform={platform} />
      ))}
      {line}
    </Row>
  );
}

/** The form beside its plan; on a phone, two tabs. */
function StepPage({ flow, page, side }: OfFlow & { page: number; side: Signal<Side> }) {
  // Both columns are rendered whichever tab is chosen, and `data-side` only marks the choice, so
  // switching tabs does not throw away the state of the form. On the ad step the preview and the
  // running plan stand together; on the review page the full plan replaces the running one.
  return (
    <div class="flow-split" data-side={side.value}>
      <Segmented
        label={WORDS.view()}
        value={side.value}
        onChange={(chosen) => (side.value = chosen)}
        options={[
          { value: 'write', label: lang('Set up', 'Andaa') },
          { value: 'preview', label: lang('Preview', 'Mwonekano') },
        ]}
      />
      <Stack gap="large" class="flow-form">
        {page === 1 && <CampaignStep flow={flow} />}
        {page === 2 && <AdSetStep flow={flow} />}
        {page === 3 && <AdStep flow={flow} />}
        {page === REVIEW && <Plan draft={flow.draft} inFull />}
      </Stack>
      <Stack class="flow-aside">
        {page >= 3 && <LivePreview flow={flow} isWriting={page === 3} />}
        {page < REVIEW && <LivePlan flow={flow} />}
      </Stack>
    </div>
  );
}

interface FlowButtonsProps {
  page: number;
  /**
   * The lowest page this draft can reach; Back is hidden there.
   */
  first: number;
  /**
   * Which submit is under way. While it is set, all the buttons are disabled, so the page cannot
   * change under a running submit.
   */
  sending: Sending | undefined;
  back: () => void;
  /**
   * The caller runs the checks; the button moves nothing by itself.
   */
  next: () => void;
  submit: (choice: Sending) => unknown;
}

/**
 * Saving as a draft is offered from the ad step on, also on the review page, where Publish
 * replaces Next.
 */
function FlowButtons({ page, first, sending, back, next, submit }: FlowButtonsProps) {
  const disabled = Boolean(sending);
  return (
    <>
      {page > first && (
        <Button variant="ghost" disabled={disabled} onClick={back}>
          {WORDS.back()}
        </Button>
      )}
      {page >= 3 && (
        <Button
          disabled={disabled}
          busy={sending === 'save'}
          busyLabel={lang('Saving…', 'Inahifadhi…')}
          onClick={() => submit('save')}
        >
          {lang('Save as draft', 'Hifadhi rasimu')}
        </Button>
      )}
      {page === REVIEW ? (
        <Button
          variant="primary"
          disabled={disabled}
          busyLabel={lang('Publishing…', 'Inachapisha…')}
          onClick={() => submit('publish')}
        >
          {lang('Publish', 'Chapisha')}
        </Button>
      ) : (
        <Button variant="primary" disabled={disabled} onClick={next}>
          {page === 3 ? lang('Review', 'Kagua') : lang('Next', 'Endelea')}
        </Button>
      )}
    </>
  );
}

function FlowSheet({ flow, startOver, close }: OfFlow & { startOver: () => void; close: () => void }) {
  const { draft } = flow;
  // The mode decides where the flow begins. Back stops at this page, and `passes` skips the steps
  // before it, since the user has no way to correct them here.
  const first = FIRST_STEPS[draft.mode];
  const page = useSignal<number>(first);
  const side = useSignal<Side>('write');
  const sending = useSignal<Sending | undefined>(undefined);
  const submitted = useSignal<Submitted | undefined>(undefined);
  const top = useRef<HTMLDivElement>(null);
  const { dismiss } = useDialog();

  // The dialog stays open while a submit runs, so that its result has a place to be shown.
  useCloseGuard(() => !sending.value);
  // Once there is a result, the guard no longer warns about unsaved work. `peek` reads the signal
  // without subscribing to it.
  useUnsavedGuard(() => !submitted.peek() && flow.hasUnkept());
  useEffect(() => {
    // A phone may end a page that is in the background.
    document.addEventListener('visibilitychange', flow.save);
    // Runs when the sheet goes away and also when a new flow replaces this one. Both listener
    // calls need the same `flow.save` function, or the old listener would stay behind.
    return () => {
      document.removeEventListener('visibilitychange', flow.save);
      flow.leave();
    };
  }, [flow]);
  // A new page starts at its top. `top` marks an empty element whose parent is scrolled, and the
  // layout effect does it before the browser paints, so the old position does not flash up.
  useLayoutEffect(() => top.current?.parentElement?.scrollTo(0, 0), [page.value]);

  // Saves before moving, and returns to the form tab, so that a phone user does not land on the
  // preview of the next page.
  function goTo(next: number) {
    flow.save();
    side.value = 'write';
    page.value = next;
  }

  function goToAccounts() {
    close();
    showSection('accounts');
  }

  /** Every step so far, since a later one can undo an earlier one. */
  function passes(): boolean {
    // A flow that begins at step 2 checks 2 and 3 on page 3; one that begins at 1 checks all three
    // on the review page.
    const due = STEPS.filter((step) => step >= first && step <= page.value);
    // Takes the first problem in step order, so the user hears of one thing at a time.
    const problem = due.map((step) => stepProblem(flow.draft, step)).find(Boolean);
    if (!problem) return true;
    toast(problem.text, 'error');
    side.value = 'write';
    // A problem tied to a platform lies in that platform's words, so its tab is opened on the ad
    // step, even when the check ran from the review page. Other problems only show their message.
    if (problem.platform) {
      flow.change({ copyTab: problem.platform });
      if (page.value !== 3) goTo(3);
      // Waits a frame, because after `goTo(3)` the words editor is not in the document until the
      // new page has rendered.
      requestAnimationFrame(() => document.getElementById(WORDS_ID)?.scrollIntoView());
    }
    return false;
  }

  async function submit(choice: Sending) {
    // A second click can come before the disabled buttons are drawn, so the signal is tested here
    // too. Saving as a draft has to pass the same checks as publishing.
    if (sending.value || !passes()) return;
    sending.value = choice;
    submitted.value = await submitDraft(flow, choice === 'publish');
    sending.value = undefined;
  }

  // Stands after all the hooks, so their order stays the same on each render. The sheet remains
  // mounted meanwhile, so clearing `submitted` on a retry returns to the same page and draft.
  if (submitted.value)
    return <FinishedPage submitted={submitted.value} close={close} onRetry={() => (submitted.value = undefined)} />;

  // Only Next runs the checks; Back is free, so an unfinished step does not trap the user.
  const footer = (
    <FlowButtons
      page={page.value}
      first={first}
      sending={sending.value}
      back={() => goTo(page.value - 1)}
      next={() => passes() && goTo(page.value + 1)}
      submit={submit}
    />
  );

  // The stepper counts from 0, so page 1 is 0 and the review page is 3, one past the last of its
  // three names. The key on `StepPage` mounts it anew for each page, so no local state carries
  // over from one page to the next.
  return (
    <Dialog
      size="wide"
      title={page.value === REVIEW ? lang('Review and publish', 'Kagua na uchapishe') : ADS_WORDS.newAd()}
      description={<ContextLine draft={draft} />}
      footer={footer}
    >
      <div ref={top} />
      <SwipeHandle close={dismiss} />
      <Stack>
        <Stepper
          steps={[ADS_WORDS.campaign(), adSetWord(onlyPlatform(draft)), lang('Ad', 'Tangazo')]}
          current={page.value - 1}
        />
        {flow.isRestored && page.value === 1 && (
          <Notice
            actions={
              <Button size="small" onClick={startOver}>
                {lang('Start over', 'Anza upya')}
              </Button>
            }
          >
            {lang('This is the draft that you left unfinished.', 'Hii ni rasimu uliyoiacha bila kumaliza.')}
          </Notice>
        )}
        {draft.accounts.length === 0 && (
          <Notice
            tone="warning"
            actions={
              <Button size="small" onClick={goToAccounts}>
                {ADS_WORDS.accounts()}
              </Button>
            }
          >
            {lang(
              'Connect a platform under Ad accounts first.',
              'Unganisha jukwaa kwenye Akaunti za matangazo kwanza.',
            )}
          </Notice>
        )}
        <StepPage key={page.value} flow={flow} page={page.value} side={side} />
      </Stack>
    </Dialog>
  );
}

/** The flow opens without the library or the media rules: their failures show where they are needed. */
async function loadFlow(options: FlowOptions): Promise<Result<Flow>> {
  const { campaignId } = options;
  // The four loads run together. Without a campaign id the tree is not fetched and an empty list
  // stands in for it.
  const [listed, tree] = await Promise.all([
    accounts().load(),
    campaignId ? campaignTree().load() : succeed([]),
    mediaLibrary().load(),
    mediaSpecs.load(),
  ]);
  if (!listed.ok) return listed;
  if (!tree.ok) return tree;
  const node = tree.data.find(({ campaign }) => campaign.campaignId === campaignId);
  // An id that is not in the tree ends in an error, since going on would start a flow without the
  // campaign that was asked for.
  if (campaignId && !node) return fail(lang('Campaign not found', 'Kampeni haikupatikana'));
  // The left draft is looked up only once the accounts and the campaign are settled, so a failed
  // load does not touch it.
  return succeed(startFlow(options, listed.data, node, await findLeftDraft()));
}

function CreateFlow({ options, close }: { options: FlowOptions; close: () => void }) {
  const attempt = useSignal(0);
  const loading = useResource(() => loadFlow(options), [attempt.value]);
  const flow = dataOf(loading);
  // While loading or after a failure, the same dialog frame shows the state of the load. `Loaded`
  // draws nothing on success, as the sheet below takes over then.
  if (!flow) {
    return (
      <Dialog size="wide" title={ADS_WORDS.newAd()}>
        <Loaded resource={loading}>{() => null}</Loaded>
      </Dialog>
    );
  }

  function startOver() {
    // The left draft must be forgotten before the reload, because `loadFlow` looks for one and
    // would bring the same draft back. Raising `attempt` is what makes the resource load again.
    flow?.forget();
    attempt.value += 1;
  }
  return <FlowSheet flow={flow} startOver={startOver} close={close} />;
}

/**
 * Without options the flow belongs to no existing campaign, so the tree is not needed. The `close`
 * that `openDialog` hands over is passed down to the finished page and to the link to the
 * accounts.
 */
export function openCreateFlow(options: FlowOptions = {}) {
  return openDialog((close) => <CreateFlow options={options} close={close} />);
}
