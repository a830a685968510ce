/*
 * Shows the traced paths of an object: a summary with counts, the warnings, a filter and the cards
 * of the paths. The filter narrows the paths first, and only then is the list cut to the number
 * that scrolling has reached, so the filter covers paths that aren't rendered yet. The summary
 * always counts the whole trace, whatever the filter. The warning about partial data is moved to
 * the front and shown once, even if the trace reports it in both ways.
 */
import { memo, useState } from 'react';
import { DEVICE_TRACE, type RouteTrace, type TracedRoute } from '../../core/contracts/routeTrace.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { useInfiniteScroll } from '../../core/ui/useInfiniteScroll.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { RouteBadge } from './RouteBadge.tsx';
import { RouteCard } from './RouteCard.tsx';
import { summarizeRoutes } from './summarizeRoutes.ts';
import { TraceWarnings } from './TraceWarnings.tsx';

interface Props {
  readonly projectId: string;
  /** The object on whose page the list is. The paths mark it as the current one. */
  readonly objectId: string;
  /**
   * Compared by identity in `memo`, so a caller that passes a new object at each render makes the
   * whole list render again.
   */
  readonly trace: RouteTrace;
}

/**
 * Null means no restriction. A status that is in none of these lists is only found under ALL.
 */
const statusesByFilter = {
  ALL: null,
  ACTIVE: ['IN_PROGRESS', 'NOT_STARTED', 'INCOMPLETE'],
  COMPLETE: ['COMPLETE'],
  BLOCKED: ['BLOCKED', 'CONFLICT'],
  RESERVE: ['RESERVE'],
} as const satisfies Readonly<Record<string, readonly string[] | null>>;
type RouteFilter = keyof typeof statusesByFilter;
/**
 * Sets the order of the buttons. A new filter above gets no button until it is added here too.
 */
const FILTERS = ['ALL', 'ACTIVE', 'COMPLETE', 'BLOCKED', 'RESERVE'] as const satisfies readonly RouteFilter[];

/** Up to this number of paths, the list needs no filter and shows all of them open. */
const FEW = 2;

/** Memoized, since a POP has hundreds of paths. */
export const RouteList = memo(function RouteList({ projectId, objectId, trace }: Props) {
  const { t } = useTexts();
  const [filter, setFilter] = useState<RouteFilter>('ALL');
  const { routes } = trace;
  const shown = routes.filter((route) => isIn(filter, route));
  // The element that `watchEnd` observes is rendered only while the filter has more paths than
  // `count`.
  const [count, watchEnd] = useInfiniteScroll(filter);
  return (
    <>
      <TraceSummary trace={trace} />
      <TraceWarnings
        codes={[
          ...(trace.partialOffline ? ['PARTIAL_OFFLINE'] : []),
          ...trace.warnings.filter((code) => code !== 'PARTIAL_OFFLINE'),
        ]}
      />
      {routes.length > FEW && (
        <ChoiceButtons
          label={t('routeTrace.filterLabel')}
          items={FILTERS.map((value) => ({ value, label: t(`routeTrace.filters.${value}`) }))}
          value={filter}
          onChange={setFilter}
        />
      )}
      {shown.length === 0 && <p className="soft">{t(emptyText(trace))}</p>}
      <div className="routes">
        {shown.slice(0, count).map((route, position) => (
          <RouteCard
            key={route.id}
            projectId={projectId}
            objectId={objectId}
            route={route}
            startsOpen={position === 0 || shown.length <= FEW}
          />
        ))}
        {shown.length > count && <div ref={watchEnd} />}
      </div>
    </>
  );
});

function TraceSummary({ trace }: Pick<Props, 'trace'>) {
  const { source, routes } = trace;
  const { t } = useTexts();
  const { total, complete, blocked, conflict, reserve } = summarizeRoutes(routes);
  // Conflicts count as blocked, as they do in the filter: 2 blocked paths and 1 in conflict give
  // "3".
  const counts = { COMPLETE: complete, BLOCKED: blocked + conflict, RESERVE: reserve } as const;
  return (
    <p className="trace-summary">
      <span className="badge">
        {t(source === DEVICE_TRACE ? 'routeTrace.sourceOffline' : 'routeTrace.sourceServer')}
      </span>
      {!isUnknown(trace) && <b>{t('routeTrace.totalRoutes', { count: total })}</b>}
      {(['COMPLETE', 'BLOCKED', 'RESERVE'] as const).map(
        (status) =>
          counts[status] > 0 && (
            <RouteBadge
              key={status}
              status={status}
              label={`${t(`routeTrace.statuses.${status}`)}: ${counts[status]}`}
            />
          ),
      )}
    </p>
  );
}

function emptyText(trace: RouteTrace) {
  // Must be checked first: the list is empty in this case too, and the next line would then claim
  // that there are no paths.
  if (isUnknown(trace)) return 'deviceOffline.notLoaded';
  return trace.routes.length === 0 ? 'routeTrace.empty' : 'routeTrace.emptyFiltered';
}

/**
 * Whether it is unknown if the object has approved paths: none was found, but the device has only a part of the
 * project.
 */
export function isUnknown({ partialOffline, routes }: RouteTrace): boolean {
  // Once at least one path was found, this is false even for partial data, so the summary shows
  // the total.
  return partialOffline && routes.length === 0;
}

function isIn(filter: RouteFilter, { status }: TracedRoute): boolean {
  // The wider type is needed because `includes` on the constant lists would accept only their own
  // literals, not any status.
  const statuses: readonly string[] | null = statusesByFilter[filter];
  return statuses === null || statuses.includes(status);
}
