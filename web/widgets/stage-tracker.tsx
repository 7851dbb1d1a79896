/*
 * Shows a project's stages as an ordered list with a tick for those done, and a date where there
 * is one. The stage that is active decides how far the list counts as reached.
 */
import { Check } from 'lucide-preact';
import { PROJECT_STAGES } from '#contract/teamwork/project-words.ts';
import type { ProjectStage } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import './stage-tracker.css';

/**
 * Typed loosely so that any label from the server can be looked up. One without a translation is
 * shown as it came.
 */
const swahiliLabels: Partial<Record<string, string>> = PROJECT_STAGES;

/** Draws the server's stages as they come, so that staff and customer see the same. */
export function StageTracker({ stages, onActivity }: { stages: readonly ProjectStage[]; onActivity: () => unknown }) {
  if (!stages?.length) return null;
  const active = stages.findIndex(({ state }) => state === 'active');
  // With five stages and the third active, `reached` is 2 and the first three are marked. With
  // none active it is 4, so all five are.
  const reached = active < 0 ? stages.length - 1 : active;
  return (
    <Card
      title={lang('Progress', 'Maendeleo')}
      actions={
        <Button variant="link" onClick={onActivity}>
          {lang('Activity →', 'Shughuli →')}
        </Button>
      }
    >
      <ol class="stage-tracker plain-list">
        {stages.map(({ label, state, at }, place) => (
          <li
            data-state={state}
            data-reached={place <= reached || undefined}
            aria-current={state === 'active' ? 'step' : undefined}
          >
            <span class="stage-tracker-dot">
              {state === 'done' && <Check size={14} role="img" aria-label={lang('Done', 'Imekamilika')} />}
            </span>
            <span>{lang(label, swahiliLabels[label] ?? label)}</span>
            {at && <small class="muted">{formatCalendarDate(at)}</small>}
          </li>
        ))}
      </ol>
    </Card>
  );
}
