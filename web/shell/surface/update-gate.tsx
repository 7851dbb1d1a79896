import { ArrowDownToLine } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { requiredInstaller } from '#core/surface/phone-updates.ts';
import { phonePlugins } from '#core/surface/surface.ts';
import { Button } from '#ui/button.tsx';
import { pushOverlay } from '#ui/overlay/overlay-stack.ts';
import { Progress } from '#ui/progress.tsx';
import { createInstallerSteps } from './installer-steps.ts';
import { mountAbove } from './mount-above.ts';
import './app-cover.css';

function UpdateGate({ steps }: { steps: ReturnType<typeof createInstallerSteps> }) {
  const { button, note, isDisabled, progress } = steps.view.value;
  const title = lang('Update required', 'Sasisho linahitajika');
  return (
    <div class="app-cover" role="alertdialog" aria-modal="true" aria-label={title}>
      <ArrowDownToLine size={32} aria-hidden="true" />
      <h1>{title}</h1>
      <p>
        {lang(
          'This version of the app is too old to continue. Updating keeps your data and your sign-in.',
          'Toleo hili la programu ni la zamani mno. Ukisasisha, data zako na akaunti yako zinabaki.',
        )}
      </p>
      {progress !== undefined && (
        <Progress
          label={lang('Downloading update', 'Inapakua sasisho')}
          value={progress === 'indeterminate' ? undefined : progress}
        />
      )}
      <Button variant="primary" size="large" disabled={isDisabled} onClick={() => void steps.press()}>
        {button}
      </Button>
      <p class="app-cover-note" role="status">
        {note}
      </p>
    </div>
  );
}

/** Stands in front of a phone app that the server has declared too old. Nothing takes it away again. */
export async function enforceForceUpdate(): Promise<void> {
  const installer = await requiredInstaller();
  if (!installer) return;

  const plugin = phonePlugins().VexlaAppUpdate;
  const steps = createInstallerSteps(installer, plugin);
  pushOverlay({ element: mountAbove(<UpdateGate steps={steps} />), kind: 'question', dismiss: () => {} });
  plugin?.addListener?.('downloadProgress', steps.reportProgress);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) steps.recoverAfterInstaller();
  });
}
