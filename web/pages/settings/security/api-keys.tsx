/*
 * Creates an API key after a question and shows it once in a dialog. `generateApiKey` asks, sends
 * the request, then either reports the failure as a toast or marks the sessions list as out of
 * date and opens the dialog. The key is held only in the result and the dialog's props, and
 * nothing here stores it, so closing the dialog loses it unless it was copied.
 */
import { Copy } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { copyText } from '#ui/actions/copy-text.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { sessions } from './sessions.tsx';
import './api-keys.css';

function NewKeyDialog({ apiKey }: { apiKey: string }) {
  // Puts a question between the user and closing, because this dialog is the only place where the
  // key can be read.
  useCloseGuard(() =>
    vxConfirm(
      lang(
        'This API key will not be shown again. Close without copying it?',
        'Ufunguo huu wa API hautaonyeshwa tena. Funga bila kuunakili?',
      ),
    ),
  );
  return (
    <Dialog
      size="small"
      title={lang('New API Key Generated', 'Ufunguo Mpya wa API Umetengenezwa')}
      footer={
        <>
          <CancelButton>{lang('Done', 'Nimemaliza')}</CancelButton>
          <Button variant="primary" icon={Copy} onClick={() => copyText(apiKey)}>
            {lang('Copy', 'Nakili')}
          </Button>
        </>
      }
    >
      <code class="api-key">{apiKey}</code>
      <Notice tone="warning">
        {lang('Copy this key now. It will not be shown again.', 'Nakili ufunguo huu sasa. Hautaonyeshwa tena.')}
      </Notice>
    </Dialog>
  );
}

export async function generateApiKey(): Promise<void> {
  const question = lang(
    'Generate a new API key? Make sure to copy it immediately — it will not be shown again.',
    'Tengeneza ufunguo mpya wa API? Hakikisha unaunakili mara moja — hautaonyeshwa tena.',
  );
  // Nothing has been sent at this point, so declining leaves no key behind.
  if (!(await vxConfirm(question))) return;

  // Labels the key with today's date in the format of the browser's locale, so the same day may
  // read differently from one user to another.
  const label = `Generated ${new Date().toLocaleDateString()}`;
  const result = await saveOnce(() => companyInQuery.call('POST /tenants/api-keys', { body: { label } }));
  // Becomes false after a failure and stays empty if a successful answer has no key; both count as
  // failed below.
  const apiKey = result.ok && result.data.key;
  if (!apiKey) {
    const failed = lang(
      'Failed to generate API key. Please try again.',
      'Imeshindwa kutengeneza ufunguo wa API. Tafadhali jaribu tena.',
    );
    // The general text covers an answer without a key and a request with status 0. Any other
    // failure goes through `failureText`, with the same text as its fallback.
    return toast(result.ok || result.status === 0 ? failed : failureText(result, failed), 'error');
  }
  // Done before waiting on the dialog, so the list is marked as out of date however long the key
  // stays on screen.
  sessions.invalidate();
  await openDialog(() => <NewKeyDialog apiKey={apiKey} />);
}
