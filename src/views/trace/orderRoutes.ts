import type { TracedRoute } from '../../core/contracts/routeTrace.ts';

const collator = new Intl.Collator(undefined, { numeric: true });

/** By cabinet, as people at this device count and spell. */
export function orderRoutes(routes: readonly TracedRoute[]): TracedRoute[] {
  return routes.toSorted(
    (a, b) => collator.compare(a.kvz?.label ?? '', b.kvz?.label ?? '') || collator.compare(a.id, b.id),
  );
}
