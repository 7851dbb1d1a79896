import { definedAreas } from '../area.ts';
import type { Route } from '../route.ts';

export interface MountedRoute extends Route {
  method: string;
  path: string;
  modules: readonly string[];
}

/** Orders `/items/trash` before `/items/:id`, whichever area declares them. */
const shapeOf = (path: string) => path.replaceAll(/:[^/]+/g, '\uFFFF');

/** Every area's routes with their full path and the modules that open them. */
export function routeTable(): MountedRoute[] {
  const table = new Map<string, MountedRoute>();
  for (const area of definedAreas()) {
    for (const route of area.routes.flat()) {
      const [method = '', below = ''] = route.address.split(' ');
      const path = (area.prefix + below).replace(/\/$/, '');
      const readers = method === 'GET' && area.modules ? (area.readModules ?? []) : [];
      const modules = route.modules ?? [...(area.modules ?? []), ...readers];
      const key = `${method} ${shapeOf(path)}`;
      if (table.has(key)) throw new Error(`${method} ${path} is declared twice.`);
      table.set(key, { ...route, method, path, modules });
    }
  }
  return [...table].toSorted(([first], [second]) => (first < second ? -1 : 1)).map(([, route]) => route);
}
