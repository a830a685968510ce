/*
 * Takes the project id from the route, gets the network for it and shows one of four things: the
 * drawing, a loading state, the failed query or a text about missing data. The order of the checks
 * matters: a model comes first, so a drawing that is available stays visible even while a query is
 * pending or has failed.
 */
import { useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useMissingText } from '../../offline/hooks/useMissingText.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PartialProjectContext } from '../PartialProjectContext.ts';
import { TopologyWorkspace } from './TopologyWorkspace.tsx';
import { useTopologyModel } from './useTopologyModel.ts';

/** Shows a project's network as a drawing. It is the same for every role. */
export function TopologyCadScreen(_props: { readonly user: Pick<User, 'role'> }) {
  const { t } = useTexts();
  const { id = '' } = useParams();
  const missingText = useMissingText(id);
  const { model, part, isPending, failure } = useTopologyModel(id);
  if (model) {
    return (
      <PartialProjectContext value={part !== undefined}>
        <TopologyWorkspace projectId={id} model={model} part={part} />
      </PartialProjectContext>
    );
  }
  if (isPending) return <LoadingState />;
  // Neither a model nor a pending query is left here, so without a `failure` the only thing to
  // show is the text about missing data.
  return (
    <>
      <PageHeader title={t('screenNav.modules.topology.title')} />
      {failure ? <QueryState query={failure} /> : <p role="status">{missingText}</p>}
    </>
  );
}
