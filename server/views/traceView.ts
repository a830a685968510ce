/*
 * Traces signal paths on the server and adds what the offline tracing can't provide. The project
 * is first packed as for a device, the shared code traces the routes in that package, and the
 * filters then reduce them. Each remaining route is completed with ducts, documented continuities
 * and further warnings from the project record. The summary is made last, so that it describes
 * exactly the routes that are returned.
 */
import type { RouteTrace, TracedRoute, TraceKind } from '../../src/core/contracts/routeTrace.ts';
import { buildBundleLayout } from '../../src/views/trace/buildBundleLayout.ts';
import { summarizeTrace } from '../../src/views/trace/summarizeRoutes.ts';
import { traceRoutesOffline } from '../../src/views/trace/traceRoutesOffline.ts';
import { isTopologyFresh } from '../plans/isTopologyFresh.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { ductView } from './ductView.ts';
import { packageView } from './packageView.ts';

/**
 * The object where tracing starts.
 */
interface Root {
  readonly kind: TraceKind;
  readonly id: string;
}

/**
 * Null turns a filter off. The splice filter is applied by the tracing itself, the tube filter
 * afterwards to the finished routes.
 */
interface Filters {
  /** Only the path through this splice. */
  readonly assignmentId: string | null;
  /** Only paths that have a step with this `tubeId`. */
  readonly tubeId: string | null;
}

/**
 * The signal paths through an object. They are traced with the code that devices use offline, then completed with
 * data that only the server has.
 */
export function traceView(
  store: Store,
  project: ProjectRecord,
  user: UserRecord,
  { kind, id }: Root,
  { assignmentId, tubeId }: Filters,
): RouteTrace {
  // Used twice: as input for the tracing and for the bundle layout below.
  const offlinePackage = packageView(store, project, user, undefined);
  const trace = found(
    traceRoutesOffline(offlinePackage, kind, id, [], { assignmentId: assignmentId ?? undefined }),
  );
  // Filtering comes before completing, so no ducts or plans are looked up for routes that are
  // dropped.
  const routes = trace.routes
    .filter(({ steps }) => !tubeId || steps.some((step) => step.type === 'CABLE' && step.tubeId === tubeId))
    .map((route) => completeRoute(project, route));
  // The bundle layout is added only for a cabinet whose trace is unfiltered. In other cases a
  // falsy value is spread, which adds no key at all.
  const isWhole = !assignmentId && !tubeId;
  // The order matters: trace is spread first, so that source, summary and routes replace the
  // values from the offline tracing.
  return {
    ...trace,
    source: 'SERVER',
    summary: summarizeTrace(routes),
    routes,
    ...(kind === 'Kvz' && isWhole && { bdLayout: buildBundleLayout(offlinePackage, id) }),
  };
}

function completeRoute(project: ProjectRecord, route: TracedRoute): TracedRoute {
  const continuities = listContinuities(project, route);
  // Warnings from the tracing are kept, and each of the two server warnings is added at most once
  // per route.
  const warnings = [
    ...route.warnings,
    ...(hasStalePlan(project, route) ? ['STALE_PLAN'] : []),
    ...(continuities.length > 0 ? ['CONTINUITY_DOCUMENTARY_ONLY'] : []),
  ];
  const steps = route.steps.map((step) =>
    step.type === 'CABLE' ? { ...step, ...ductsOf(project, step.id) } : step,
  );
  return { ...route, steps, continuities, warnings };
}

/** Whether cables have been added at an object of the route that its approved plan doesn't know. */
function hasStalePlan(project: ProjectRecord, { steps }: TracedRoute): boolean {
  return steps.some((step) => {
    if (step.type !== 'MUFFE' && step.type !== 'POP_EVS') return false;
    // Plans belong to the closure or to the POP as a whole. A POP_EVS step therefore has to be
    // looked up by its popId, not by its own id.
    const plan = findActivePlan(project, step.type === 'MUFFE' ? step.id : step.popId);
    // An object without an active plan has nothing that could be stale.
    return plan !== undefined && !isTopologyFresh(project, plan);
  });
}

function listContinuities(project: ProjectRecord, { steps }: TracedRoute): TracedRoute['continuities'] {
  // Returning an empty array for other steps lets flatMap filter and convert in one go.
  const cableIds = new Set(steps.flatMap((step) => (step.type === 'CABLE' ? step.id : [])));
  return project.continuities.flatMap(({ sourceCableId, targetCableId }) => {
    const [source, target] = [project.cables.get(sourceCableId), project.cables.get(targetCableId)];
    // One cable on the route is enough for a continuity to be listed, but both cables must exist,
    // since both are named.
    if (!source || !target || !(cableIds.has(source.id) || cableIds.has(target.id))) return [];
    const [sourceLabel, targetLabel] = [nameCable(source), nameCable(target)];
    return { sourceCableId, sourceLabel, targetCableId, targetLabel };
  });
}

function ductsOf(project: ProjectRecord, cableId: string) {
  // The first end is A and the second is B. The defaults cover an unknown cable: its list of ends
  // is empty, so both microducts become null.
  const [microductA = null, microductB = null] = (project.cables.get(cableId)?.ends ?? []).map(
    ({ microductId }) => {
      const place = ductView(project, microductId);
      if (place === undefined) return null;
      const { number, color, identifier } = place.microduct;
      return { bundle: place.bundle.designation, number, color, identifier: identifier ?? null };
    },
  );
  return { microductA, microductB };
}
