/*
 * Renders one traced path as a collapsible card. The title is put together from the path's two
 * ends, a line of facts and a single badge; the body lists the warnings, the steps in order and
 * the continuities between cables. The helpers below the component return undefined when the path
 * lacks the data, and the title then chooses a replacement text. Whether the path is cut off, has
 * no light or has a problem is worked out first, because both the facts and the badge depend on
 * it.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import type { TracedRoute } from '../../core/contracts/routeTrace.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { findDarkEnd } from './findDarkEnd.ts';
import { nameStep } from './nameStep.ts';
import { nameTracedTube } from './nameTracedTubes.ts';
import { RouteBadge } from './RouteBadge.tsx';
import { RouteStepItem } from './RouteStepItem.tsx';
import { isPartlyLoaded } from './readRouteStatus.ts';
import { TraceWarnings } from './TraceWarnings.tsx';

interface Props {
  readonly projectId: string;
  readonly objectId: string;
  readonly route: TracedRoute;
  readonly startsOpen: boolean;
}

/** One signal path: its two ends and, once opened, all steps between them. */
export function RouteCard({ projectId, objectId, route, startsOpen }: Props) {
  const { t, tFirst } = useTexts();
  // Fixed at the first render, so that an open path stays open when its position in the list changes.
  const [isOpenAtFirst] = useState(startsOpen);
  const { status, completedSplices, totalSplices, transitMuffeCount } = route;
  // With only a part of the project on the device, a missing end may just not be loaded. The title
  // then shows "…" instead of stating that there is no such end.
  const isCutOff = route.warnings.includes('PARTIAL_OFFLINE');
  // If there is such an end, `dark` becomes a text that says where the path is kept or ends.
  // Otherwise it stays falsy and drops out of the facts and the badge.
  const darkEnd = findDarkEnd(route);
  const dark =
    darkEnd &&
    `${t('routeTrace.dark')} · ${t(darkEnd.isReserve ? 'routeTrace.keptAt' : 'routeTrace.endsAt', {
      place: nameStep(darkEnd.label, '').primary,
    })}`;
  // If a path has no light, the badge says so instead of showing the progress, which the splice counter shows as
  // well. Problems with the path take precedence in the badge.
  const isDarkFirst = !['BLOCKED', 'CONFLICT', 'INCOMPLETE'].includes(status);
  // The tube is named if there are no splices to count, or if the path is cut off or dark. The
  // dark end is listed here only if the status is a problem, because the badge then shows that
  // problem.
  const facts = [
    (totalSplices === 0 || isCutOff || dark) && describeTube(route),
    totalSplices > 0 && t('routeTrace.spliceCounter', { done: completedSplices, total: totalSplices }),
    transitMuffeCount > 0 && t('routeTrace.transitCount', { count: transitMuffeCount }),
    !isDarkFirst && dark,
  ];
  return (
    <CollapsibleSection
      open={isOpenAtFirst}
      onDemand
      className="route"
      title={
        <span className="route-title">
          <span>
            {describeServedEnd(route) ?? (isCutOff ? '…' : t('routeTrace.noKvzEndpoint'))} →{' '}
            {describePopEnd(route) ?? (isCutOff ? '…' : t('routeTrace.noPopEndpoint'))}
          </span>
          <small>{facts.filter(Boolean).join(' · ')}</small>
          {isPartlyLoaded(route) ? (
            <RouteBadge status="" label={t('routeTrace.partlyLoaded')} />
          ) : dark && isDarkFirst ? (
            <RouteBadge status="INCOMPLETE" label={dark} />
          ) : (
            <RouteBadge status={status} label={tFirst([`routeTrace.statuses.${status}`]) ?? status} />
          )}
        </span>
      }
    >
      <TraceWarnings codes={route.warnings} />
      <ol className="route-steps">
        {route.steps.map((step, position) => (
          <RouteStepItem
            // biome-ignore lint/suspicious/noArrayIndexKey: a step has no identity besides its position
            key={position}
            projectId={projectId}
            objectId={objectId}
            step={step}
            steps={route.steps}
          />
        ))}
      </ol>
      <Continuities projectId={projectId} continuities={route.continuities} />
    </CollapsibleSection>
  );
}

/** Names the path's first tube, to distinguish paths that are reserves or don't reach a splice unit. */
function describeTube({ steps }: TracedRoute): string | undefined {
  // The first cable in the order of the steps. Without one the result is undefined, and the title
  // leaves this fact out.
  const cable = steps.find((step) => step.type === 'CABLE');
  return cable && `${cable.label} · ${nameTracedTube(cable)}`;
}

function describeServedEnd({ kvz, steps }: TracedRoute): string | undefined {
  if (kvz) return nameStep(kvz.label, 'KVz').primary;
  // Without a cabinet, the first MUFFE step that has a house names the served end. Other steps
  // give an empty array, which `flatMap` removes, so `[0]` is undefined if there is no house.
  return steps.flatMap((step) => (step.type === 'MUFFE' && step.house) || [])[0];
}

function describePopEnd({ pop, evs }: TracedRoute): string | undefined {
  const name = pop && nameStep(pop.label, 'PoP').primary;
  if (!evs) return name ?? undefined;
  const { number, cassette, position } = evs;
  // Cassette 0 is valid and only null hides it, whereas a position of 0 hides the place too. For
  // EVS 12 with cassette 3 and position 4, the result ends in "EVS 12 (3/4)".
  const place = cassette !== null && position ? ` (${cassette}/${position})` : '';
  return `${name ? `${name} · ` : ''}EVS ${number}${place}`;
}

function Continuities({
  projectId,
  continuities,
}: Pick<TracedRoute, 'continuities'> & Pick<Props, 'projectId'>) {
  const { t } = useTexts();
  // Has to come after `useTexts`, since hooks must run in the same order at every render.
  if (continuities.length === 0) return null;
  const linkTo = (id: string, label: string) => (
    <Link to={`/projects/${projectId}/cables/${id}`}>{label}</Link>
  );
  return (
    <section className="continuities">
      <b>{t('routeTrace.continuitiesTitle')}</b>
      <p className="soft">{t('routeTrace.continuitiesHint')}</p>
      <ul>
        {continuities.map(({ sourceCableId, sourceLabel, targetCableId, targetLabel }) => (
          <li key={`${sourceCableId} ${targetCableId}`}>
            {linkTo(sourceCableId, sourceLabel)} ↔ {linkTo(targetCableId, targetLabel)}
          </li>
        ))}
      </ul>
    </section>
  );
}
