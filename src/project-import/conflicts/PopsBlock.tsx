import type { DetectedPop } from '../../core/contracts/importWorkbook.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** Explains why a workbook with several POPs can't become a project, and lists the POPs. */
export function PopsBlock({ pops }: { readonly pops: readonly DetectedPop[] }) {
  const { t } = useTexts();
  return (
    <section role="alert" className="import-pops-block">
      <h3>{t('projectImport.conflicts.multiPopTitle')}</h3>
      <p>{t('projectImport.conflicts.multiPopDescription', { count: pops.length })}</p>
      <ul>
        {pops.map(({ id, number, physicalType, address }) => (
          <li key={id}>
            <b>{number}</b> ({physicalType}){address && ` — ${address}`}
          </li>
        ))}
      </ul>
    </section>
  );
}
