/*
 * Keeps the spending of an event: its expenses are listed with their sum, added, edited and
 * removed. The handlers open the event first and look a single expense up within it, so an id from
 * the path is read together with its event. The three writes also leave an entry in the activity
 * trail, with the title and amount as they stood at that moment.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { optionalDay, optionalLongText, requiredName } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { serve } from '#server/platform/serve.ts';
import { optionalShortText, shillings, someShillings } from './input-shapes.ts';
import { expenses, openEvent } from './records.ts';
import { changesOf, noteActivity } from './trail.ts';

const fields = {
  title: requiredName(inBoth(['Enter the expense title.', 'Weka jina la matumizi.'])),
  category: optionalShortText,
  notes: optionalLongText,
};
/**
 * A new expense needs at least 1 shilling after rounding and takes no date, since the POST handler
 * sets paidAt to today. An edit may carry a date, and its amount has no such minimum.
 */
const newExpense = v.object({ ...fields, amountTzs: someShillings });
const expenseEdit = v.object({ ...fields, amountTzs: shillings, paidAt: optionalDay });

export const expenseRoutes = [
  serve('GET /solvane/events/:eventId/expenses', (context) => {
    const spent = expenses.of(context, openEvent(context)).toReversed();
    return { expenses: spent, totalTzs: sumBy(spent, (expense) => expense.amountTzs) };
  }),

  serve('POST /solvane/events/:eventId/expenses', { body: newExpense }, (context) => {
    const event = openEvent(context);
    const { title, amountTzs } = context.body;
    noteActivity(context, event, 'expense.create', { title, amountTzs });
    return { expense: expenses.insert(context, { ...context.body, eventId: event.id, paidAt: today() }) };
  }),

  serve('PATCH /solvane/events/:eventId/expenses/:expenseId', { body: expenseEdit }, (context) => {
    const event = openEvent(context);
    // Read before the update, because changesOf sets these old values against the body.
    const before = expenses.within(context, event, context.params.expenseId);
    const { title, amountTzs } = context.body;
    noteActivity(context, event, 'expense.update', { title, amountTzs, changes: changesOf(before, context.body) });
    return { expense: expenses.update(context, before.id, context.body) };
  }),

  serve('DELETE /solvane/events/:eventId/expenses/:expenseId', (context) => {
    const event = openEvent(context);
    // The title and amount are taken out here because the trail entry is written after the
    // removal.
    const { id, title, amountTzs } = expenses.within(context, event, context.params.expenseId);
    expenses.remove(context, id);
    noteActivity(context, event, 'expense.delete', { title, amountTzs });
    return { ok: true };
  }),
];
