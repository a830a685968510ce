import { useQuery } from '@tanstack/react-query';
import { useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { BundleDucts } from './BundleDucts.tsx';
import { BundleLocations } from './BundleLocations.tsx';
import { bundleQuery } from './bundleQueries.ts';
import { describeDucts } from './describeDucts.ts';

/** One bundle of microducts: the places that it passes, and its ducts. */
export function BundleScreen({ user }: { readonly user: User }) {
  const { locale } = useTexts();
  const { id: projectId = '', bundleId = '' } = useParams();
  const query = useQuery(bundleQuery(projectId, bundleId));
  const bundle = useShownRecord(query);
  const isAdmin = user.role === 'ADMIN';
  return (
    <>
      <BackLink to={`/projects/${projectId}?tab=bundles`} label="backToProject" />
      {bundle && (
        <>
          <PageHeader title={bundle.designation} description={describeDucts(bundle, locale)} />
          {bundle.note && <p className="written">{bundle.note}</p>}
          <BundleLocations bundle={bundle} isAdmin={isAdmin} />
          <BundleDucts bundle={bundle} isAdmin={isAdmin} />
          <ObjectEditTools
            projectId={projectId}
            kind="MicroductBundle"
            id={bundle.id}
            canEdit={isAdmin}
            withoutNote
          />
        </>
      )}
      <QueryState query={query} />
    </>
  );
}
