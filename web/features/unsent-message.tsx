import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';

interface Wording {
  question: string;
  goOn: string;
  anew: string;
}

/** Asked when a message is to be written while one to others is not sent yet. Without an answer nothing is to change. */
export function askAboutUnsent({ question, goOn, anew }: Wording): Promise<'go on' | 'anew' | undefined> {
  return openDialog<'go on' | 'anew'>((close) => (
    <Dialog
      size="small"
      title={lang('Not sent yet', 'Bado haijatumwa')}
      footer={
        <>
          <Button onClick={() => close('anew')}>{anew}</Button>
          <Button variant="primary" autofocus onClick={() => close('go on')}>
            {goOn}
          </Button>
        </>
      }
    >
      <p>{question}</p>
    </Dialog>
  ));
}
