/*
 * Flattens the routes of the areas into one list, sorted so that a fixed path comes before a
 * parameter in the same place. Each route is keyed by its method and the shape of its path. That
 * key shows up duplicates while the table fills, and it gives the order at the end. What a route
 * states for itself comes before what its area states.
 */
import { withOpening } from '../also-open.ts';
import { definedAreas, type Area } from '../area.ts';
import type { ModuleRule } from '../company/rights.ts';
import type { Route } from '../route.ts';

export interface MountedRoute extends Route {
  method: string;
  path: string;
  modules: ModuleRule;
}

/** Orders `/items/trash` before `/items/:id`, whichever area declares them. */
const shapeOf = (path: string) => path.replaceAll(/:[^/]+/g, '\uFFFF');

/**
 * Only a GET gains `readModules`. `any-member` is no list, so it is passed on as it is.
 */
function modulesOf({ modules, readModules = [] }: Area, method: string): ModuleRule {
  return method === 'GET' && modules !== 'any-member' ? [...modules, ...readModules] : modules;
}

/** Every area's routes with their full path and the modules that open them. */
export function routeTable(areas = definedAreas()): MountedRoute[] {
  const table = new Map<string, MountedRoute>();
  for (const area of areas) {
    for (const declared of area.routes.flat()) {
      const [method = '', address = ''] = declared.address.split(' ');
      const route = withOpening(declared, declared.modules ?? modulesOf(area, method));
      // A file route declares its full path itself, so it gets no `/api` in front.
      const path = route.isFile ? address : `/api${address}`;
      const modules = route.modules ?? modulesOf(area, method);
      // `/items/:id` and `/items/:itemId` give the same key, so two areas collide even where they
      // name the parameter differently.
      const key = `${method} ${shapeOf(path)}`;
      if (table.has(key)) throw new Error(`${method} ${path} is declared twice.`);
      const { closedToCashiers = area.closedToCashiers } = route;
      table.set(key, { ...route, method, path, modules, closedToCashiers });
    }
  }
  return [...table].toSorted(([first], [second]) => (first < second ? -1 : 1)).map(([, route]) => route);
}
