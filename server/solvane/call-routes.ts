/*
 * Keeps the log of phone calls to the guests of an event. The handlers start from `openEvent` and
 * look up a guest or call within that event, and changes are also noted in its activity trail.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { optionalLongText, requiredName } from '#contract/field-shapes.ts';
import { serve } from '#server/platform/serve.ts';
import { optionalShortText } from './input-shapes.ts';
import { calls, guests, openEvent } from './records.ts';
import { changesOf, noteActivity } from './trail.ts';

const newCall = v.object({ guestId: v.string(), sessionId: optionalShortText, sessionFilter: optionalShortText });
const outcome = v.object({ outcome: requiredName(), notes: optionalLongText });

export const callRoutes = [
  serve('GET /solvane/events/:eventId/calls', (context) => ({
    calls: calls.of(context, openEvent(context)).toReversed(),
  })),

  serve('POST /solvane/events/:eventId/calls', { body: newCall }, (context) => {
    const event = openEvent(context);
    const { fullName, phone = '' } = guests.within(context, event, context.body.guestId);
    noteActivity(context, event, 'call.create', { fullName });
    // Name and phone are copied into the call, and the later trail entries read the name from
    // there. Spread after the body, these values win over it; `called` stands until a PATCH gives
    // another outcome.
    const placed = { guestName: fullName, phone, outcome: 'called', calledAt: now().toISOString() };
    return { call: calls.insert(context, { ...context.body, ...placed, eventId: event.id }) };
  }),

  serve('PATCH /solvane/events/:eventId/calls/:callId', { body: outcome }, (context) => {
    const event = openEvent(context);
    const call = calls.within(context, event, context.params.callId);
    // Noted before the update, while `call` is still compared with the body in its earlier state.
    noteActivity(context, event, 'call.update', { fullName: call.guestName, changes: changesOf(call, context.body) });
    return { call: calls.update(context, call.id, context.body) };
  }),

  serve('DELETE /solvane/events/:eventId/calls/:callId', (context) => {
    const event = openEvent(context);
    const call = calls.within(context, event, context.params.callId);
    calls.remove(context, call.id);
    noteActivity(context, event, 'call.delete', { fullName: call.guestName });
    return { ok: true };
  }),
];
