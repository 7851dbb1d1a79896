import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { storeData } from '../store-data.ts';
import { failed } from '../store-words.ts';

export async function addCategory(): Promise<void> {
  const name = (await vxPrompt(lang('Category name:', 'Jina la kundi:')))?.trim();
  if (!name) return;
  await runRequest({
    request: () => storeData.call('POST /ecommerce/categories', { body: { name } }),
    success: lang('Category created', 'Kundi limeundwa'),
    failure: failed(),
  });
}
