import type { PreviewPop } from '../../core/contracts/importPreview.ts';
import type { PopReview } from '../../core/contracts/projectImports.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PopReferenceLink } from '../shared/PopReferenceLink.tsx';
import type { SendReview } from '../shared/SendReview.ts';

interface Props {
  /** Keys of POPs, as the ends of cables contain them. */
  readonly keys: readonly string[];
  readonly pops: readonly PreviewPop[];
  readonly isDisabled: boolean;
  readonly onReview: SendReview<PopReview>;
}

/** Lists POPs that cables lead to but the project doesn't have, to be linked to a POP of the project. */
export function UnmatchedReferences({ keys, pops, isDisabled, onReview }: Props) {
  const { t } = useTexts();
  const nodes = pops.map(({ key, designation, physicalType }) => ({ id: key, designation, physicalType }));
  return (
    <section className="panel">
      <h2>{t('projectImport.partial.unmatchedReferences')}</h2>
      <p className="soft">{t('projectImport.partial.referenceCaution')}</p>
      <ul className="rows">
        {keys.map((referenceKey) => (
          <PopReferenceLink
            key={referenceKey}
            id={referenceKey}
            name={referenceKey.slice('pop:'.length)}
            nodes={nodes}
            isDisabled={isDisabled}
            onLink={(nodeId, onDone) =>
              onReview({ decision: 'LINK_REFERENCE', nodeId, referenceKey }, onDone)
            }
          />
        ))}
      </ul>
    </section>
  );
}
