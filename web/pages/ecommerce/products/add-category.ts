/*
 * Asks for a category name and posts it to the store; `askAndSend` handles the question, the
 * request and the messages for both outcomes.
 */
import { lang } from '#core/language.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { storeData } from '../store-data.ts';
import { failed } from '../store-words.ts';

export async function addCategory(): Promise<void> {
  await askAndSend({
    question: lang('Category name:', 'Jina la kundi:'),
    request: (name) => storeData.call('POST /ecommerce/categories', { body: { name } }),
    success: lang('Category created', 'Kundi limeundwa'),
    failure: failed(),
  });
}
