import type { TracedRoute } from '../../core/contracts/routeTrace.ts';

const collator = new Intl.Collator(undefined, { numeric: true });

/** Sorts paths by cabinet, with numbers in numeric order, by the rules of the browser's language. */
export function orderRoutes(routes: readonly TracedRoute[]): TracedRoute[] {
  return routes.toSorted(
    (a, b) => collator.compare(a.kvz?.label ?? '', b.kvz?.label ?? '') || collator.compare(a.id, b.id),
  );
}
