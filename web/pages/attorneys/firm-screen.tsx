import type { ComponentProps } from 'preact';
import { Screen } from '#ui/screen.tsx';
import { asAction, roleView } from './access.ts';
import { primaryCta } from './roles/calls-to-action.ts';

/** A section with what the member's role puts on it: the primary button and the figures. */
export function FirmScreen({ section, children, ...screen }: ComponentProps<typeof Screen> & { section: string }) {
  const cta = primaryCta(roleView.value, section);
  return (
    <Screen mainAction={cta && asAction(cta)} {...screen}>
      {children}
    </Screen>
  );
}
