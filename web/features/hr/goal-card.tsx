/*
 * Draws one goal as a card, with its measure, a progress bar toned by status and an optional note.
 */
import type { ComponentChildren } from 'preact';
import type { Goal } from '#contract/hr-payroll/goal.ts';
import { toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { dueText } from './detail-line.ts';
import { goalCategories, goalStatuses } from './terms.ts';

/** A bar at nothing would look like no bar at all. */
export const SLIMMEST_BAR = 2;

export function GoalCard({ goal, owner, footer }: { goal: Goal; owner?: string; footer?: ComponentChildren }) {
  // Only a missing target drops the figures; a target of 0 is still printed. Without a target the
  // metric stands alone, and without a metric the figures are introduced by the word for target.
  const { metric, target, current, note } = goal;
  // The bar is raised to the minimum but the text keeps the true figure: progress 0 draws a bar of
  // 2 beside "0%".
  const progress = toAmount(goal.progress);
  const status = goalStatuses.look(goal.status);
  return (
    <Card
      title={goal.title}
      description={dotted(goalCategories.label(goal.category), owner, dueText(goal.dueDate))}
      footer={footer}
    >
      {target == null ? (
        metric && <Text>{metric}</Text>
      ) : (
        <Text>{`${metric || lang('Target', 'Lengo')}: ${formatQuantity(current)}/${formatQuantity(target)}`}</Text>
      )}
      <Progress
        label={status.label}
        tone={status.tone}
        value={Math.max(SLIMMEST_BAR, progress)}
        detail={`${progress}%`}
      />
      {note && (
        <Text tone="neutral" size="small">
          {note}
        </Text>
      )}
    </Card>
  );
}
