/*
 * Holds what the card screens share: the cards request, labels of catalogue items, the opening of
 * a PDF and the texts for refused changes.
 */
import type { CatalogueItem } from '#contract/solvane/card-catalogue.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { eventData, perEvent } from '../event-data.ts';

export const cardsTab = perEvent((params) => eventData.call('GET /solvane/events/:eventId/cards', { params }));

/**
 * Loaded on demand. The dialogs import this module themselves, so a static import here would make
 * a circle.
 */
export const cardDialogs = () => import('./card-dialogs.tsx');

export const catalogLabel = ({ label }: CatalogueItem) => lang(...label);
export const catalogOptions = (items: readonly CatalogueItem[]) =>
  items.map((item) => ({ value: item.id, label: catalogLabel(item) }));

/**
 * Takes the running request rather than its address, so a refusal is told here in a toast and
 * callers need not look at the reply.
 */
export async function openPdf(asked: Promise<Result<{ downloadUrl: string }>>): Promise<void> {
  const reply = await asked;
  if (reply.ok) openAnsweredPage(reply.data.downloadUrl);
  else toast(failureText(reply), 'error');
}

/**
 * A function, so that lang() is asked when a form opens and not once when the module loads.
 */
export const cardRefusals = () => ({
  codes: {
    short_no_taken: lang('Another card has this number.', 'Kadi nyingine ina namba hii.'),
    family_side_taken: lang('This family already has a card.', 'Familia hii tayari ina kadi.'),
    already_running: lang('The card SMS is already going out.', 'SMS za kadi tayari zinatumwa.'),
    card_in_use: lang('People have already gone in on this card.', 'Watu wameshaingia kwa kadi hii.'),
    no_recipients: lang(
      'No card holder with a phone is waiting for a card.',
      'Hakuna mwenye kadi na simu anayesubiri kadi.',
    ),
  },
});
