import type { ModuleKey } from '#contract/company/module-keys.ts';
import { memberContext, requireGrant } from './company/authenticate.ts';
import { holdsModule, type ModuleRule, requireModule } from './company/rights.ts';
import { SESSION } from './company/tokens.ts';
import type { MemberContext } from './context.ts';
import type { Address, Route } from './route.ts';

interface Opening {
  /** Where the further members are. */
  modules: readonly ModuleKey[];
  admits: (context: MemberContext) => boolean;
}

const openings = new Map<string, Opening>();

/** Opens another area's route to some members of further modules, as for a form that picks from its records. */
export function alsoOpen(address: Address, opening: Opening): void {
  openings.set(address, opening);
}

/** `modules` are those whose members the route admits anyway. */
export function withOpening(route: Route, modules: ModuleRule): Route {
  const opening = openings.get(route.address);
  if (!opening || modules === 'any-member') return route;
  return {
    ...route,
    modules: [...modules, ...opening.modules],
    admit(services, request) {
      const context = memberContext(services, requireGrant(services, request, SESSION), request.headers);
      if (!holdsModule(context, modules) && !opening.admits(context)) requireModule(context, modules);
      return route.admit(services, request);
    },
  };
}
