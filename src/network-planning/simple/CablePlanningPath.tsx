import { useQuery } from '@tanstack/react-query';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { CableWithPath } from '../../core/contracts/networkPlanning.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { formatCableLook } from '../../splice-plans/formatCableSummary.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly cableId: string;
}

/** Shows the path that a cable's fibres take from their origin, cable by cable, as far as it is confirmed. */
export function CablePlanningPath({ projectId, cableId }: Props) {
  const { t } = useTexts();
  const query = useQuery(
    readQuery(
      queryKeys.reziz('simple-path', projectId, cableId),
      withQuery(apiPath`/projects/${projectId}/cables/${cableId}`, { planningPath: true }),
      CableWithPath,
    ),
  );
  const cables = useProjectCables(projectId);
  const path = query.data?.planningPath;
  const isComplete = path?.upstreamKnown && !['ADJACENT_ONLY', 'UNCONFIRMED'].includes(path.state);
  return (
    <section className="stack">
      <h4>{t('simplePlanning.physicalPath')}</h4>
      {path?.segments.map((segment) => (
        <p key={segment.id}>
          {nameMentionedCableBesideEnds(segment, cables)} · {formatCableLook(segment)}:{' '}
          {segment.ends
            .map(({ label, address }) => cleanLabel([label, address].filter(Boolean).join(' · '), ''))
            .join(' ↔ ')}
        </p>
      ))}
      {path && !isComplete && <p className="soft">{t('simplePlanning.pathUnknown')}</p>}
      <QueryState query={query} />
    </section>
  );
}
