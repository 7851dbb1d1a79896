import { builtPages } from '#core/deployment.ts';
import { moduleLink } from '#core/page-navigation.ts';
import type { Query } from '#core/requests/request.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { LinkButton } from '#ui/actions/button.tsx';

/** Shown only where that module is part of this installation, and open to the member. */
export function ModuleLink({ module, query, children }: { module: string; query?: Query; children: string }) {
  if (!builtPages.includes(`/${module}/`) || !hasAppAccess(module)) return null;
  return (
    <LinkButton size="small" href={moduleLink(module, query)}>
      {children}
    </LinkButton>
  );
}
