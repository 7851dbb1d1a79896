import { Plus } from 'lucide-preact';
import { runPageAction } from '#core/page-navigation.ts';
import { pageActions } from '#shell/current-page.ts';
import { Button } from '#ui/button.tsx';

/** A list's primary button. It runs one of the page's actions, under that action's name. */
export function CreateButton({ action }: { action: string }) {
  return (
    <Button variant="primary" icon={Plus} onClick={() => runPageAction(action)}>
      {pageActions.value.get(action)?.label()}
    </Button>
  );
}
