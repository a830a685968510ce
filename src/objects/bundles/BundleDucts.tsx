import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { MicroductBundle } from '../../core/contracts/bundles.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { DuctLabel } from '../../editing/cables/DuctLabel.tsx';
import { ductsQuery } from '../../editing/cables/ductsQuery.ts';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import './bundles.css';

interface Props {
  readonly bundle: MicroductBundle;
  readonly isAdmin: boolean;
}

/** The ducts of a bundle. Each one unfolds to show its note. */
export function BundleDucts({ bundle, isAdmin }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const ducts = useQuery({
    ...ductsQuery(bundle.projectId, bundle.id, page),
    placeholderData: keepPreviousData,
  });
  return (
    <section className="panel">
      <h2>{t('reziz.ducts')}</h2>
      <PagedList query={ducts} page={page} onPage={setPage}>
        {(rows) => (
          <div className="duct-list">
            {rows.map((duct) => (
              <details key={duct.id}>
                <summary>
                  <DuctLabel duct={duct} />
                </summary>
                {duct.note && <p className="written">{duct.note}</p>}
                <ObjectEditTools
                  projectId={bundle.projectId}
                  kind="Microduct"
                  id={duct.id}
                  canEdit={isAdmin}
                />
              </details>
            ))}
          </div>
        )}
      </PagedList>
    </section>
  );
}
