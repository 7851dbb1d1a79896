/*
 * Warns that the figures leave out logged labour when the work log failed to load, and offers a
 * button that loads it again. In other states, such as while loading, it draws nothing, so it can
 * stand on a screen permanently.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { workLogs } from '../store/farm-view.ts';

/** The farms work without the server, but their costs are then too low. */
export function WorkLogNotice() {
  if (workLogs.state.value.status !== 'failed') return null;
  const retry = (
    <Button size="small" onClick={() => workLogs.reload()}>
      {WORDS.retry()}
    </Button>
  );
  return (
    <Notice tone="warning" actions={retry}>
      {lang(
        'The work log could not be loaded, so these figures leave out logged labour.',
        'Kumbukumbu za kazi hazikupakiwa, kwa hiyo takwimu hizi hazina kazi zilizorekodiwa.',
      )}
    </Notice>
  );
}
