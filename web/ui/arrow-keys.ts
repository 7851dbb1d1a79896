const STEPS = {
  horizontal: { ArrowLeft: -1, ArrowRight: 1 },
  vertical: { ArrowUp: -1, ArrowDown: 1 },
};

/** Moves the focus among the enabled buttons of the listening element, and returns the one it reached. */
export function moveFocusByArrow(event: KeyboardEvent, direction: keyof typeof STEPS): HTMLElement | undefined {
  if (!(event.currentTarget instanceof Element)) return undefined;
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')];
  const current = items.findIndex((item) => item === document.activeElement);
  const steps: Partial<Record<string, number>> = { ...STEPS[direction], Home: -current, End: -current - 1 };
  const step = steps[event.key];
  if (step === undefined) return undefined;
  event.preventDefault();
  const next = items.at((current + step) % items.length);
  next?.focus();
  return next;
}
