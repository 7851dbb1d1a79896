/*
 * Declares the HTTP routes for paying a document, trashing and restoring its payments, listing
 * payments and turning a customer advance into an invoice. Handlers that act on one document or
 * trash entry fetch it through getInScope with the id from the path, then hand it to the payment
 * functions, which hold the business rules. Cashiers are shut out of the routes marked with
 * KEEPERS_ONLY and get a narrowed payment list.
 */
import * as v from 'valibot';
import { paymentInput } from '#contract/accounting/document.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import { isCashierOf } from '#server/platform/company/rights.ts';
import { serve } from '#server/platform/serve.ts';
import { requireMoney, requireSale } from './cashiers.ts';
import { documents } from './document-store.ts';
import { findPayments } from './find-payments.ts';
import { convertAdvance, holderNamed, payDocument, paymentTrash, restorePayments, trashPayments } from './payments.ts';

/**
 * Repeats the area's modules and readModules for the cashier check on the payment list, so a
 * module added there belongs here too.
 */
const MODULES = ['accounting', 'reporting', 'ai_cpa'] as const;
const KEEPERS_ONLY = { closedToCashiers: true };

/**
 * Without an amount, convertAdvance falls back to everything that the advance still holds.
 */
const conversion = v.object({ amount: v.optional(v.number()) });

export const documentPaymentsArea = defineArea({
  modules: ['accounting'],
  readModules: ['reporting', 'ai_cpa'],
  routes: [
    serve('POST /accounting/invoices/:invoiceId/pay', { body: paymentInput }, (context) => {
      const document = getInScope(context, documents, context.params.invoiceId);
      requireSale(context, document);
      requireMoney(context, context.body.paymentMethod, { mayBeHeld: true });
      const holder = holderNamed(context, document, context.body);
      // The holder was found by its typed number, not by an id in the caller's scope, so it takes
      // the same lookup as the document. The result is dropped, as payDocument finds the holder
      // again.
      if (holder) getInScope(context, documents, holder.invoiceId);
      return payDocument(context, document, context.body);
    }),
    serve('POST /accounting/invoices/:invoiceId/delete-payments', KEEPERS_ONLY, (context) =>
      trashPayments(context, getInScope(context, documents, context.params.invoiceId)),
    ),
    serve(
      'POST /accounting/customer-advances/:advanceId/convert',
      { ...KEEPERS_ONLY, body: conversion },
      (context) => ({
        invoice: convertAdvance(context, getInScope(context, documents, context.params.advanceId), context.body.amount),
      }),
    ),
    serve('GET /accounting/payments', (context) =>
      findPayments(
        context,
        isCashierOf(context, MODULES) ? { ...context.query, direction: 'in', side: undefined } : context.query,
      ),
    ),
    serve('GET /accounting/payment-trash', KEEPERS_ONLY, (context) => ({
      payments: listInView(context, paymentTrash)
        .map((entry) => ({ ...entry, deletedAt: entry.createdAt }))
        .toReversed(),
    })),
    serve('POST /accounting/payment-trash/:trashId/restore', KEEPERS_ONLY, (context) =>
      restorePayments(context, getInScope(context, paymentTrash, context.params.trashId)),
    ),
    serve('DELETE /accounting/payment-trash/:trashId', KEEPERS_ONLY, (context) => {
      // The document itself is not touched: its payments left it when they were trashed, and
      // without this entry restorePayments has nothing to put back.
      paymentTrash.remove(context, getInScope(context, paymentTrash, context.params.trashId).trashId);
      return { ok: true };
    }),
  ],
});
