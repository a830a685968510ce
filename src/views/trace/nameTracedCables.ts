import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { BundleLayout, RouteStep, RouteTrace } from '../../core/contracts/routeTrace.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';

/** Replaces the server's cable names in the paths by those that the other screens show. */
export function nameTracedCables(trace: RouteTrace, cables: readonly KnownCable[]): RouteTrace {
  const name = (id: string, label: string) => nameMentionedCableBesideEnds({ id, label }, cables);
  return {
    ...trace,
    routes: trace.routes.map((route) => ({
      ...route,
      steps: route.steps.map((step) =>
        step.type === 'CABLE' ? { ...step, label: name(step.id, step.label) } : step,
      ),
      continuities: route.continuities.map((continuity) => ({
        ...continuity,
        sourceLabel: name(continuity.sourceCableId, continuity.sourceLabel),
        targetLabel: name(continuity.targetCableId, continuity.targetLabel),
      })),
    })),
  };
}

/** Replaces the lengths of these cables in the paths. */
export function measureTracedCables(trace: RouteTrace, cables: readonly PackageCable[]): RouteTrace {
  const lengths = new Map(cables.map(({ id, calculatedLength }) => [id, calculatedLength]));
  const measure = (step: RouteStep): RouteStep => {
    if (step.type !== 'CABLE') return step;
    const length = lengths.get(step.id);
    if (length === undefined) return step;
    return { ...step, calculatedLength: length === null ? null : String(length) };
  };
  return {
    ...trace,
    routes: trace.routes.map((route) => ({ ...route, steps: route.steps.map(measure) })),
  };
}

/** Like `nameTracedCables`, for the list of a cabinet's tubes. */
export function nameLaidOutCables(layout: BundleLayout, cables: readonly KnownCable[]): BundleLayout {
  return {
    ...layout,
    cables: layout.cables.map((cable) => ({
      ...cable,
      cableLabel: nameMentionedCableBesideEnds({ id: cable.cableId, label: cable.cableLabel }, cables),
    })),
  };
}
