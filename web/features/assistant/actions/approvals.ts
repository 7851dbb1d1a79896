/*
 * Carries out or rejects the actions that the assistant proposes, once the user has decided. An
 * approved call goes to the service, or runs on the host page first if it is a frontend tool, and
 * its outcome is written to its card through updateCall. When no clear answer comes, the stored
 * conversation is read rather than the call sent again. Follow-up calls and replies are then added
 * as a new message, but only if the same conversation is still shown.
 */
import type { ConfirmReply } from '#contract/ai/agent-session.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import {
  apiErrorText,
  completeClientToolCallApi,
  confirmToolCallApi,
  readSession,
  rejectToolCallApi,
} from '../agent-service.ts';
import { noteMove, pageBridge } from '../host-page.ts';
import {
  addMessage,
  asPanelCall,
  isExpanded,
  isOpen,
  type PanelCall,
  pendingActions,
  sessionId,
  updateCall,
  watchConversation,
} from '../panel-state.ts';
import { visibleAssistantContent } from '../texts/clean-text.ts';

/** `problem` is why no reply came of it. What `isUnsettled` is told on its card alone. */
type Outcome = ConfirmReply & { problem?: string; isUnsettled?: boolean };

const addressOf = ({ id }: PanelCall) => ({ sessionId: sessionId.value ?? '', toolCallId: id });

/**
 * Arguments are untyped, so anything but a string is treated as absent: a tab of 3 becomes
 * undefined.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

/**
 * Runs one of the two frontend tools. Whatever it throws is caught in outcomeOf and becomes a
 * failed outcome.
 */
function runOnPage({ name, arguments: values }: PanelCall): unknown {
  const page = pageBridge.value;
  if (!page) throw new Error('frontend_bridge_unavailable');
  if (name === 'frontend.trigger_action') return page.executeFrontendAction(textOf(values.actionKey) ?? '');
  if (name !== 'frontend.navigate') throw new Error(`unsupported_frontend_tool:${name}`);
  const move = page.navigateFrontend({
    module: textOf(values.module),
    tab: textOf(values.tab),
    action: textOf(values.action),
  });
  // On a phone the panel would cover what it has opened.
  if (move.mode === 'navigation' && !isPhoneLayout.value) noteMove(move.module);
  return move;
}

/**
 * The name's prefix decides the route. A frontend tool runs first and its result is reported
 * afterwards; if it throws, the panel stays as it is and nothing is reported.
 */
function send(call: PanelCall): Promise<Result<ConfirmReply>> {
  if (!call.name.startsWith('frontend.')) return confirmToolCallApi(addressOf(call));
  const result = runOnPage(call);
  // What was opened must not lie behind the panel.
  isExpanded.value = false;
  if (isPhoneLayout.value) isOpen.value = false;
  return completeClientToolCallApi(addressOf(call), result);
}

/** Without an answer, the conversation tells what became of a call: done twice, it could bill or pay twice. */
async function storedOutcome({ sessionId: id, toolCallId }: ReturnType<typeof addressOf>): Promise<Outcome> {
  const read = await readSession(id);
  const calls = read.ok ? read.data.flatMap(({ toolCalls = [] }) => toolCalls).map(asPanelCall) : [];
  // An unreadable conversation or a call not found in it leaves all three undefined, which leads
  // to the unconfirmed outcome at the end.
  const { status, result, error } = calls.find((call) => call.id === toolCallId) ?? {};
  if (status === 'executed' || status === 'failed') return { status, result, error };
  if (status === 'rejected') return { status, isUnsettled: true };
  if (status === 'pending') {
    const text = lang('No answer came. This still waits for you.', 'Hakuna jibu lililokuja. Hii bado inakusubiri.');
    return { status, error: text, isUnsettled: true };
  }
  // Also reached when the call is stored as approved but has no outcome yet.
  return {
    status: 'unconfirmed',
    error: lang(
      'It may have been carried out. Look before you ask for it again.',
      'Huenda imefanyika. Angalia kabla ya kuiomba tena.',
    ),
    isUnsettled: true,
  };
}

async function outcomeOf(call: PanelCall): Promise<Outcome> {
  // Taken before sending, so the lookup asks about the same conversation even if the user has
  // opened another one meanwhile.
  const address = addressOf(call);
  try {
    const result = await send(call);
    if (result.ok) return result.data;
    // After a lost connection or a server error the action may have run, so 503 leads to a lookup.
    // A refusal such as 409 is a plain failure.
    if (isNetworkFailure(result) || result.status >= 500) return await storedOutcome(address);
    return { status: 'failed', problem: apiErrorText(result) };
  } catch (error) {
    return { status: 'failed', problem: error instanceof Error ? error.message : String(error) };
  }
}

async function carryOut(call: PanelCall): Promise<Outcome> {
  // Marked before anything is awaited, so a second click no longer finds it waiting. The error of
  // an earlier attempt is cleared.
  updateCall(call.id, { status: 'approved', error: undefined });
  const outcome = await outcomeOf(call);
  // A reply without a status counts as executed. The outcome returned below keeps its status
  // unset, so callers test for 'failed' and not for 'executed'.
  const { status = 'executed', result, error = outcome.problem } = outcome;
  updateCall(call.id, { status, result, error });
  // Also announced for an unconfirmed call, since it may have changed data.
  if (status !== 'failed' && call.name) {
    dispatchEvent(new CustomEvent('vexla:data-changed', { detail: { tool: call.name, result } }));
  }
  return outcome;
}

/** A further call always waits for the user, even when the service marks it approved. */
function followUpCalls({ pendingToolCalls }: Outcome): PanelCall[] {
  return (pendingToolCalls ?? []).map((call) =>
    asPanelCall(call.status === 'approved' ? { ...call, status: 'pending' } : call),
  );
}

/** A double click finds the call no longer waiting. */
const stillWaiting = (calls: PanelCall[]) =>
  pendingActions.value.filter(({ id }) => calls.some((call) => call.id === id));

function replyText({ status, error, followUpReply }: Outcome): string {
  if (status === 'failed') {
    return lang('**Failed!** ', '**Imeshindwa!** ') + (error || lang('unknown error', 'hitilafu isiyojulikana'));
  }
  // The service's own reply comes first; the standard text stands in when nothing visible is left
  // of it.
  return (
    visibleAssistantContent(followUpReply ?? '') ||
    lang(
      '**Successfully executed!** The action has been completed.',
      '**Imetekelezwa kwa mafanikio!** Kitendo kimekamilika.',
    )
  );
}

export async function approveOne(call: PanelCall): Promise<void> {
  if (stillWaiting([call]).length === 0) return;
  // Started before the wait, so that it can tell afterwards whether the user is still in this
  // conversation. The card is updated either way.
  const isShown = watchConversation();
  const outcome = await carryOut(call);
  if (!isShown() || outcome.isUnsettled) return;
  // A problem means that no reply came back, so it is added as an error. A failure that the
  // service itself reports goes through replyText.
  if (outcome.problem) addMessage({ error: lang('Action failed: ', 'Kitendo kimeshindwa: ') + outcome.problem });
  else addMessage({ content: replyText(outcome), toolCalls: followUpCalls(outcome) });
}

export async function approveAll(calls: PanelCall[]): Promise<void> {
  const isShown = watchConversation();
  const outcomes: Outcome[] = [];
  // The calls run side by side and are pushed as they finish, so outcomes are in order of
  // completion, not of the cards.
  await Promise.all(stillWaiting(calls).map(async (call) => outcomes.push(await carryOut(call))));
  const count = outcomes.length;
  if (count === 0 || !isShown()) return;

  // Success is claimed only when every call is settled and none failed. If one of three fails and
  // there is no reply or follow-up, no message is added and the cards tell the rest.
  const summary = outcomes.some(({ status, isUnsettled }) => status === 'failed' || isUnsettled)
    ? ''
    : lang(`**All ${count} actions executed successfully!**`, `**Zote ${count} zimetekelezwa kwa mafanikio!**`);
  // Takes the reply of the call that finished last among those that have one, ahead of the
  // summary.
  const content =
    visibleAssistantContent(outcomes.findLast(({ followUpReply }) => followUpReply)?.followUpReply) || summary;
  const toolCalls = outcomes.flatMap(followUpCalls);
  if (content || toolCalls.length > 0) addMessage({ content, toolCalls });
}

async function rejectOne(call: PanelCall): Promise<void> {
  updateCall(call.id, { status: 'rejecting' });
  const result = await rejectToolCallApi(addressOf(call));
  // If the rejection does not get through, the call goes back to pending so that the user can
  // decide again.
  updateCall(call.id, { status: result.ok ? 'rejected' : 'pending' });
  if (!result.ok)
    toast(`${lang('Could not reject the action.', 'Imeshindwa kukataa kitendo.')} ${failureText(result)}`, 'error');
}

export async function reject(calls: PanelCall[]): Promise<void> {
  // Each rejection handles its own failure, so one that fails does not undo the others.
  await Promise.all(stillWaiting(calls).map(rejectOne));
}
