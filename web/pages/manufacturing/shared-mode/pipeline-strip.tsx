/*
 * Draws the stages of a pipeline as an ordered list with a count in each and an arrow between
 * neighbours, or a short message when there is nothing to count.
 */
import { ChevronRight } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { formatNumber } from '#core/money.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import './shared-mode.css';

interface PipelineStep {
  name: string;
  picture: ComponentChildren;
  count: number;
}

/** The stages that are on, each with how much it holds. `empty` is said while none holds anything. */
export function PipelineStrip({ steps, empty }: { steps: readonly PipelineStep[]; empty: string }) {
  // This is also true of an empty list of steps, so a mode with no stage on shows the message too.
  if (steps.every(({ count }) => count === 0)) return <EmptyState compact>{empty}</EmptyState>;
  // Stages at zero stay in the row without the active class, so with counts 0, 4 and 0 only the
  // middle one is marked.
  return (
    <ol class="pipeline">
      {steps.map(({ name, picture, count }, index) => (
        <li key={index} class={count > 0 ? 'pipeline-step active' : 'pipeline-step'}>
          {picture}
          <strong>{formatNumber(count)}</strong>
          {name}
          {index < steps.length - 1 && <ChevronRight class="pipeline-arrow" size={14} aria-hidden />}
        </li>
      ))}
    </ol>
  );
}
