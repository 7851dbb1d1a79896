/*
 * Lets the user enter a total budget or ask AI for one, and splits a pooled total over the
 * platforms. A change of total, goal, platforms, period or currency gives a new plan key, which
 * restarts the split: a plain plan is fetched after a short pause and an AI plan after a longer
 * one. AI plans are cached under that key, and a proposed total stores its plan there too, so it
 * is not asked for twice. With the AI split off, the amounts come from poolAmounts on the draft
 * and the user edits them directly.
 */
import { useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import { useLayoutEffect } from 'preact/hooks';
import { platformLabel } from '#contract/ads-manager/account.ts';
import type { BudgetPlan } from '#contract/ads-manager/creation.ts';
import { roundMoney } from '#contract/money.ts';
import { clamp, wholePercentOf } from '#contract/numbers.ts';
import { lang, language } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { adsData, perClient } from '../../ads-data.ts';
import { answerOf } from '../../frame/failures.ts';
import { PlatformMark } from '../../frame/marks.tsx';
import { aiIsWorking } from '../assist/compose.ts';
import type { LoadedDraft } from '../draft/draft.ts';
import { budgetTypes } from '../draft/goals.ts';
import { enterTotal } from '../draft/step-checks.ts';
import { amountFor, currencyOf, goalOf, isPooled, platformsOf, totalOf } from '../draft/targets.ts';
import type { Flow, OfFlow } from '../flow.ts';

/**
 * Both pauses count from the latest change, since each new key clears the timers. Digits typed 200
 * ms apart therefore send no request until 350 ms after the last one.
 */
const PLAIN_PAUSE_MS = 350;
/**
 * Longer than the plain pause, so the arithmetic can fill the rows while the slower and costlier
 * question waits for typing to settle.
 */
const AI_PAUSE_MS = 1300;

/**
 * Holds AI plans by planKey. Plans without the ai mark are not stored, so the AI is asked again
 * when the same key returns.
 */
const aiPlans = perClient(() => new Map<string, BudgetPlan>());
const reasons = vocabulary({ equal: ['An equal share', 'Sehemu sawa'] });

/**
 * The part of the request that the plain and the AI question share. A draft without a goal is
 * asked about as 'traffic'.
 */
function questionOf(draft: LoadedDraft) {
  return {
    objective: goalOf(draft) || 'traffic',
    platforms: platformsOf(draft),
    total: totalOf(draft),
    budgetType: draft.budgetType,
  };
}

/**
 * Currency is added because questionOf leaves it out although the AI is told it. The brief and the
 * language are not part of the key, so changing them alone does not start a new split.
 */
const planKey = (draft: LoadedDraft) => JSON.stringify([questionOf(draft), currencyOf(draft)]);

/**
 * The total is spread last and replaces the one from questionOf. That lets proposeTotal send 0 to
 * ask for an amount, while useSplit sends the real total.
 */
function askAi(draft: LoadedDraft, total: number) {
  const forAi = { ai: true, brief: draft.brief, currency: currencyOf(draft), language: language.value };
  return adsData.call('POST /ads-manager/budget/plan', { body: { ...questionOf(draft), ...forAi, total } });
}

/** Keeps the draft's plan current: plain arithmetic first, then the AI's. Answers whether the AI is being asked. */
function useSplit(flow: Flow): boolean {
  const isAsking = useSignal(false);
  const key = planKey(flow.draft);

  // Runs again when the key or poolAuto changes, and before the browser paints. The old run is
  // cleaned up first, so its timers and replies cannot touch the new split.
  useLayoutEffect(() => {
    const { draft } = flow;
    isAsking.value = false;
    const cached = aiPlans().get(key);
    // Without a cached plan this sets plan to undefined, which removes shares worked out for the
    // previous key. With the AI split off the plan is left alone.
    if (draft.poolAuto) flow.change({ plan: cached });
    if (!draft.poolAuto || cached || totalOf(draft) <= 0) return undefined;
    // Belongs to this run of the effect. Clearing timers cannot stop a request already sent, so
    // replies check this flag before they write.
    let isCurrent = true;

    async function askPlainly() {
      const plan = await answerOf(adsData.call('POST /ads-manager/budget/plan', { body: questionOf(draft) }));
      // The draft is read again after the wait: if the AI answered first, its plan must not be
      // replaced by the plain one.
      if (plan && isCurrent && !flow.draft.plan?.ai) flow.change({ plan });
    }

    async function askForProposal() {
      isAsking.value = true;
      const reply = await askAi(flow.draft, totalOf(draft));
      // A late reply must leave isAsking alone as well, because by then it may describe a newer
      // question. The next run has already reset it.
      if (!isCurrent) return;
      isAsking.value = false;
      // On failure, or without shares, the plain plan stays on screen.
      if (!reply.ok || !reply.data.shares) return;
      if (reply.data.ai) aiPlans().set(key, reply.data);
      flow.change({ plan: reply.data });
    }

    // The timers start together, so the AI is asked 1300 ms after the change whether or not the
    // plain answer has come.
    const timers = [setTimeout(askPlainly, PLAIN_PAUSE_MS), setTimeout(askForProposal, AI_PAUSE_MS)];
    return () => {
      isCurrent = false;
      for (const timer of timers) clearTimeout(timer);
    };
  }, [key, flow.draft.poolAuto]);

  return isAsking.value;
}

/**
 * Turning the AI split off copies the current shares into poolAmounts, so the user starts editing
 * from the figures just shown. Turning it on changes poolAuto alone, and that makes the effect in
 * useSplit run again.
 */
function letAiSplit(flow: Flow, poolAuto: boolean) {
  const { draft } = flow;
  const platforms = platformsOf(draft);
  // Used when no plan has arrived yet: 90,000 over 3 platforms gives 30,000 each.
  const equal = roundMoney(totalOf(draft) / platforms.length);
  const proposed = platforms.map((platform): [string, number] => [
    platform,
    draft.plan?.shares ? amountFor(draft, platform) : equal,
  ]);
  flow.change(poolAuto ? { poolAuto } : { poolAuto, poolAmounts: Object.fromEntries(proposed) });
}

/**
 * The bar is held between 2 and 100 percent. A share of 1,000 out of 100,000 is 1 percent but is
 * drawn as 2 so that it stays visible, and a typed amount above the total still fills the bar just
 * once. The amount is editable only while the AI split is off.
 */
function ShareRow({ flow, platform, why }: OfFlow & { platform: string; why?: string | undefined }) {
  const { draft } = flow;
  const [amount, currency, name] = [amountFor(draft, platform), currencyOf(draft), platformLabel(platform)];
  return (
    <div class="flow-line">
      <PlatformMark platform={platform} />
      <div class="flow-grow">
        <Progress label={name} detail="" value={clamp(wholePercentOf(amount, totalOf(draft)), 2, 100)} />
        <Text size="small" tone="neutral">
          {why}
        </Text>
      </div>
      <div class="flow-amount">
        {draft.poolAuto ? (
          <Text strong figure>
            {formatMoney(amount, currency)}
          </Text>
        ) : (
          <MoneyField
            aria-label={name}
            currency={currency}
            value={amount}
            onChange={(typed) => flow.change({ poolAmounts: { ...flow.draft.poolAmounts, [platform]: typed } })}
          />
        )}
      </div>
    </div>
  );
}

function ProposedShares({ flow, plan }: OfFlow & { plan: BudgetPlan }) {
  // Order matters to the reader: platforms left out come first, then the AI's own note, then the
  // standing advice. A note on a plan without the ai mark becomes a falsy entry and is filtered
  // out below.
  const notes = [
    ...(plan.dropped ?? []).map(({ platform }) => {
      const name = platformLabel(platform);
      return lang(
        `${name} is left out: the pool is below its minimum.`,
        `${name} imeachwa: bajeti iko chini ya kiwango chake.`,
      );
    }),
    plan.ai && plan.note,
    lang(
      'Happy with it? Carry on. To change an amount, untick "Let AI split". Each day AI moves up to 20% toward what works best.',
      'Umeridhika? Endelea. Kubadili kiasi, ondoa tiki ya "AI igawe". Kila siku AI huhamisha hadi 20% kwenda panapofanya vizuri.',
    ),
  ];
  return (
    <>
      {plan.shares?.map(({ platform, why, reason }) => (
        <ShareRow key={platform} flow={flow} platform={platform} why={why ?? (reason && reasons.label(reason))} />
      ))}
      {notes.filter(Boolean).map((note, index) => (
        <Text key={index} size="small" tone="neutral">
          {note}
        </Text>
      ))}
    </>
  );
}

function BudgetSplit({ flow }: OfFlow) {
  // Called ahead of the early return because hooks must run in the same order on each render, also
  // while the total is 0.
  const isAsking = useSplit(flow);
  const { draft } = flow;
  const { poolAuto, plan } = draft;
  if (totalOf(draft) <= 0) return <Text tone="neutral">{enterTotal()}</Text>;
  return (
    <Stack gap="small" class="ads-panel">
      <Row justify="between">
        <Row>
          <Sparkles size={16} aria-hidden="true" />
          <strong>
            {poolAuto && plan?.ai ? lang("AI's proposal", 'Pendekezo la AI') : lang('How it splits', 'Inavyogawanywa')}
          </strong>
          {(isAsking || (poolAuto && !plan)) && <Spinner />}
          {isAsking && lang('AI is weighing your results…', 'AI inapima matokeo yako…')}
        </Row>
        <CheckboxField
          label={lang('Let AI split', 'AI igawe')}
          value={poolAuto}
          onChange={(ticked) => letAiSplit(flow, ticked)}
        />
      </Row>
      {poolAuto
        ? plan && <ProposedShares flow={flow} plan={plan} />
        : platformsOf(draft).map((platform) => <ShareRow key={platform} flow={flow} platform={platform} />)}
    </Stack>
  );
}

async function proposeTotal(flow: Flow) {
  // The key contains the total, so it reveals both a typed amount and a change of accounts, goal
  // or period during the wait.
  const asked = planKey(flow.draft);
  const plan = await answerOf(askAi(flow.draft, 0), 'total');
  // An amount that was typed meanwhile stands, and a proposal for other accounts means nothing here.
  if (!plan || planKey(flow.draft) !== asked) return;
  const budget = String(plan.total);
  const splits = isPooled(flow.draft) && plan.shares;
  // Stored under the key the draft will have once the budget is set, and before flow.change. The
  // effect in useSplit then finds it in the cache; otherwise it would clear the plan and ask
  // again.
  if (splits && plan.ai) aiPlans().set(planKey({ ...flow.draft, budget }), plan);
  // With a split, the rows carry the explanation and the budget note is emptied. Without one, the
  // plan's note, or else the first share's reason, becomes the hint under the field.
  flow.change(
    splits ? { budget, plan, budgetNote: '' } : { budget, budgetNote: plan.note ?? plan.shares?.[0]?.why ?? '' },
  );
}

/**
 * A total of 0 is shown as an empty field, and then the AI can be asked for an amount, provided a
 * platform is chosen. Typing clears the note, which explained the earlier proposal. An emptied
 * field is stored as ''.
 */
export function BudgetBox({ flow }: OfFlow) {
  const { draft, fields } = flow;
  const total = totalOf(draft);
  return (
    <Stack gap="small">
      <FormGrid>
        <MoneyField
          nullable
          label={isPooled(draft) ? lang('Total budget', 'Jumla ya bajeti') : lang('Budget', 'Bajeti')}
          currency={currencyOf(draft)}
          hint={draft.budgetNote}
          value={total || null}
          onChange={(typed) => flow.change({ budget: String(typed ?? ''), budgetNote: '' })}
          labelAction={
            total === 0 &&
            platformsOf(draft).length > 0 && (
              <Button variant="link" size="small" busyLabel={aiIsWorking()} onClick={() => proposeTotal(flow)}>
                {lang('Ask AI', 'Uliza AI')}
              </Button>
            )
          }
        />
        <SelectField
          label={lang('Budget period', 'Kipindi cha bajeti')}
          options={budgetTypes.options()}
          field={fields.budgetType}
        />
      </FormGrid>
      {isPooled(draft) && <BudgetSplit flow={flow} />}
    </Stack>
  );
}
