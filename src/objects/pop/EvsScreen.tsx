import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useLocation, useParams } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { steadyPoll } from '../../core/api/polls.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { EvsDetail, type PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import type { AskedScope } from '../../editing/comments/useCommentDraft.ts';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { formatPopAssignmentLabel } from '../../splice-plans/formatPopAssignmentLabel.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { EvsPosition } from './EvsPosition.tsx';
import { PopComments } from './PopComments.tsx';
import './evs.css';

/** One EVS (splice unit) of a POP: the splices at the positions of its cassettes, and their progress. */
export function EvsScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { id: projectId = '', popId = '', evsId = '' } = useParams();
  const pop = { projectId, id: popId };
  const query = useQuery({
    ...readQuery(
      queryKeys.reziz('evs', evsId),
      apiPath`/projects/${projectId}/pops/${popId}/evs/${evsId}`,
      EvsDetail,
    ),
    ...steadyPoll,
  });
  const atPop = useCablesAt(projectId, { type: 'POP', id: popId });
  const [askedScope, setAskedScope] = useState<AskedScope>();
  const evs = useShownRecord(query);
  // Keeps the parameter "onlineDetails", so that the link returns to the POP's online page.
  const { search } = useLocation();
  const back = <BackLink to={`${objectPath(projectId, 'Pop', popId)}${search}`} label="pop.backToPop" />;
  if (!evs) {
    return (
      <>
        {back}
        <QueryState query={query} />
      </>
    );
  }

  const scopeOf = (assignment: PopSpliceAssignment) => ({
    value: assignment.id,
    label: formatPopAssignmentLabel(assignment, t('pop.cassette'), atPop),
  });
  const assignments = evs.cassettes.flatMap(({ positions }) =>
    positions.flatMap(({ assignment }) => assignment ?? []),
  );
  return (
    <>
      {back}
      <PageHeader eyebrow={t('pop.title')} title={`EVS ${evs.number}`} description={t('pop.evsCapacity')} />
      <QueryState query={query} />
      {evs.needsClarification.length > 0 && <p className="work-warning">{t('pop.requiresClarification')}</p>}
      <div className="cassettes">
        {evs.cassettes.map(({ id, number, positions }) => (
          <section key={id} className="panel">
            <h2>
              {t('pop.cassette')} {number}
            </h2>
            <ul className="rows">
              {positions.map((position) => (
                <EvsPosition
                  key={position.id}
                  projectId={projectId}
                  position={position}
                  nameSplice={(assignment) => scopeOf(assignment).label}
                  onComment={(assignment) => setAskedScope({ ...scopeOf(assignment), at: Date.now() })}
                />
              ))}
            </ul>
          </section>
        ))}
      </div>
      <PopComments pop={pop} user={user} scopes={assignments.map(scopeOf)} askedScope={askedScope} />
      <ObjectEditTools projectId={projectId} kind="Evs" id={evs.id} canEdit={user.role === 'ADMIN'} />
    </>
  );
}
