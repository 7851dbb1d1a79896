/*
 * Draws a numbered list of steps, where each step's index against `current` and `furthest` decides
 * its mark, its class and whether it is a button. It keeps no state: a click only reports the
 * index, and nothing moves until the caller passes a new `current`.
 */
import { Check } from 'lucide-preact';
import { classNames } from '../class-names.ts';
import './stepper.css';

interface StepperProps {
  steps: readonly string[];
  /** From 0. The steps before it are done. */
  current: number;
  /** Makes the steps up to `furthest` (the current one unless said) clickable. */
  onSelect?: (step: number) => void;
  furthest?: number;
}

/**
 * With `current` 1 and no `furthest`, step 0 shows a check, and steps 1 and 2 show "2" and "3".
 * Given `onSelect`, steps 0 and 1 are buttons, and step 2 stays plain text.
 */
export function Stepper({ steps, current, onSelect, furthest = current }: StepperProps) {
  return (
    <ol class="stepper plain-list">
      {steps.map((label, step) => {
        const content = (
          <>
            <span class="step-mark" aria-hidden="true">
              {step < current ? <Check size={14} /> : step + 1}
            </span>
            <span class="step-label">{label}</span>
          </>
        );
        return (
          <li
            class={classNames('step', step < current && 'step-done')}
            aria-current={step === current ? 'step' : undefined}
          >
            {onSelect && step <= furthest ? (
              <button type="button" class="step-content" onClick={() => onSelect(step)}>
                {content}
              </button>
            ) : (
              <span class="step-content">{content}</span>
            )}
          </li>
        );
      })}
    </ol>
  );
}
