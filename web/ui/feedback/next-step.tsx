import { Button } from '../actions/button.tsx';
import { Notice } from './notice.tsx';

/** What has to be set up before a screen can show anything, and the button that does it. */
export interface NextStep {
  text: string;
  label: string;
  run: () => unknown;
}

function NextStepNotice({ text, label, run }: NextStep) {
  return (
    <Notice
      actions={
        <Button size="small" onClick={run}>
          {label}
        </Button>
      }
    >
      {text}
    </Notice>
  );
}

/** In the screen under a phone home, which shows the same step above its tiles. */
export function ScreenNextStep({ step }: { step: NextStep | undefined }) {
  return step ? (
    <div class="vxmh-repeat">
      <NextStepNotice {...step} />
    </div>
  ) : null;
}
