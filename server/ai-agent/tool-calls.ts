/*
 * Settles the tool calls that an answer proposes. Those that only read run at once; the others
 * wait as `pending` inside the session's messages. Confirming runs a server tool, completing
 * records the result of a page tool, and rejecting closes either kind; all three go through
 * decide, which saves the outcome.
 */
import type { ConfirmReply, ToolCall } from '#contract/ai/agent-session.ts';
import type { ChatAnswer } from '#server/outside/language-model.ts';
import type { RouteCaller } from '#server/platform/http/call-route.ts';
import { Refusal, refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { newId } from '#server/platform/store/ids.ts';
import { agentSessions, ownSession } from './agent-sessions.ts';
import { isPageTool, onlyReads, runTool } from './agent-tools.ts';

type OneCall = RouteCaller & { params: { sessionId: string; toolCallId: string } };

/**
 * A Refusal becomes a `failed` outcome that the member can read. Any other error is thrown on, and
 * a pending call then stays pending.
 */
function outcomeOf(caller: RouteCaller, { name = '', arguments: values = {} }: ToolCall): ConfirmReply {
  try {
    return { status: 'executed', result: runTool(caller, name, values) };
  } catch (failure) {
    if (failure instanceof Refusal) return { status: 'failed', error: failure.message };
    throw failure;
  }
}

/** What changes something waits for approval; the rest is done at once. */
export function takeUpCalls(caller: RouteCaller, { calls = [] }: ChatAnswer): ToolCall[] {
  return calls.map((proposed) => {
    const call = { ...proposed, id: newId('call'), requiresConfirmation: false };
    // Must come before the check of the name: `products.read` brings its result but does not count
    // as a reading tool, so it would otherwise wait for approval.
    if (proposed.result !== undefined) return { ...call, status: 'executed' };
    if (onlyReads(call.name)) return { ...call, ...outcomeOf(caller, call) };
    return { ...call, status: 'pending', requiresConfirmation: true };
  });
}

/** A call is decided once. Asked again, it answers what came of it. */
function decide(context: OneCall, decision: (call: ToolCall) => ConfirmReply): ConfirmReply {
  const { sessionId, messages } = ownSession(context, context.params.sessionId);
  const calls = messages.flatMap(({ toolCalls = [] }) => toolCalls);
  const call = calls.find(({ id }) => id === context.params.toolCallId) ?? refuseAsMissing('tool call');
  if (call.status === 'pending') {
    // The call is an object inside `messages`, so changing it in place is what the update saves.
    // If the decision throws, neither step happens. A `failed` outcome is final too.
    Object.assign(call, decision(call));
    agentSessions.update(context, sessionId, { messages });
  }
  return { status: call.status, result: call.result, error: call.error };
}

function carryOut(context: OneCall, runner: 'page' | 'server', run: (call: ToolCall) => ConfirmReply): ConfirmReply {
  const outcome = decide(context, (call) => {
    // Checked only while the call is pending. Confirming `frontend.navigate` gives a 400 and
    // leaves the call open for the page to complete.
    if (isPageTool(call.name) !== (runner === 'page'))
      refuse(400, 'wrong_runner', [`The ${runner} does not run this tool.`, `${runner} haiendeshi zana hii.`]);
    return run(call);
  });
  return outcome.status === 'rejected'
    ? refuse(409, 'tool_call_rejected', ['This action was rejected.', 'Hatua hii ilikataliwa.'])
    : outcome;
}

export function confirmCall(context: OneCall): ConfirmReply {
  return carryOut(context, 'server', (call) => outcomeOf(context, call));
}

/**
 * Runs nothing: the result that the caller sends is recorded as the outcome.
 */
export function completeCall(context: OneCall, result: unknown): ConfirmReply {
  return carryOut(context, 'page', () => ({ status: 'executed', result }));
}

export function rejectCall(context: OneCall): ConfirmReply {
  const outcome = decide(context, () => ({ status: 'rejected' }));
  // Rejecting twice gives the same answer twice. A call that was executed or failed can no longer
  // be rejected.
  return outcome.status === 'rejected'
    ? outcome
    : refuse(409, 'tool_call_decided', ['This action has run already.', 'Hatua hii imeshafanyika.']);
}
