import { Cable } from 'lucide-react';
import { Link } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import type { CableConnectionWithDrum } from '../../core/contracts/cables.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { CableEndPanel } from '../../editing/cables/CableEndPanel.tsx';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type KvzCablesProps, useKvzCables } from './useKvzCables.ts';

/** The cables at a cabinet, each with both of its ends. */
export function KvzPhysicalCables({
  user,
  ...place
}: KvzCablesProps & { readonly user: Pick<User, 'role'> }) {
  const { t } = useTexts();
  const shownRows = useGuardedPart();
  const [page, setPage] = useListPage();
  const cables = useKvzCables(place, page);
  const atKvz = useCablesAt(place.projectId, { type: 'KVZ', id: place.kvzId });
  return (
    <section className="panel">
      <h2>{t('work.cassettesMarkers')}</h2>
      <PagedList query={cables} page={page} onPage={(...turn) => shownRows.askBefore(() => setPage(...turn))}>
        {(rows) => (
          <DirtyFlagContext value={shownRows.report}>
            {rows.map((cable) => (
              <CableFold
                key={cable.id}
                projectId={place.projectId}
                cable={cable}
                name={nameCable(cable, atKvz)}
                user={user}
              />
            ))}
          </DirtyFlagContext>
        )}
      </PagedList>
    </section>
  );
}

interface FoldProps {
  readonly projectId: string;
  readonly cable: CableConnectionWithDrum;
  readonly name: string;
  readonly user: Pick<User, 'role'>;
}

function CableFold({ projectId, cable, name, user }: FoldProps) {
  const { t } = useTexts();
  const { id, calculatedLength, ends } = cable;
  const length = calculatedLength === null ? t('reziz.unknownLength') : formatMetres(calculatedLength);
  return (
    <CollapsibleSection title={`${name} · ${t('reziz.calculatedLength')}: ${length}`}>
      <Link to={`/projects/${projectId}/cables/${id}`} className="button">
        <Cable size={20} aria-hidden />
        {t('reziz.physicalCable')}
      </Link>
      <p className="soft">{t('reziz.scaleHint')}</p>
      {ends.map((end) => (
        <CableEndPanel
          key={end.id}
          projectId={projectId}
          cable={cable}
          cableName={name}
          end={end}
          user={user}
        />
      ))}
    </CollapsibleSection>
  );
}
