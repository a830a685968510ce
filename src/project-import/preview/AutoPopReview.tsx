import { useId, useState } from 'react';
import type { PreviewModel, PreviewPop } from '../../core/contracts/importPreview.ts';
import type { ImportSourceMetadata, PopReview } from '../../core/contracts/projectImports.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PHYSICAL_TYPES, PopForm } from '../shared/PopForm.tsx';
import type { SendReview } from '../shared/SendReview.ts';

interface Props {
  readonly pop: PreviewPop;
  readonly model: PreviewModel;
  readonly reviewed: Pick<ImportSourceMetadata, 'reviewedAutoPopCableKeys' | 'reviewedAutoPopEvsKeys'>;
  readonly isDisabled: boolean;
  readonly onReview: SendReview<PopReview>;
}

/**
 * Reviews a POP that the service has created because the source names none. The user confirms the POP first, then
 * each of its cables and EVS.
 */
export function AutoPopReview({ pop, model, reviewed, isDisabled, onReview }: Props) {
  const { t } = useTexts();
  const { key: nodeId, designation, physicalType, address } = pop;
  const cables = model.cables.filter(({ endA, endB }) => endA.key === nodeId || endB.key === nodeId);
  const evsUnits = model.evsUnits.filter(({ popKey }) => popKey === nodeId);
  const cableKeys = new Set(reviewed.reviewedAutoPopCableKeys);
  const evsKeys = new Set(reviewed.reviewedAutoPopEvsKeys);
  const isConfirmed = pop.recognitionStatus === 'ADMIN_CONFIRMED';
  const isDone =
    isConfirmed &&
    cables.every(({ key }) => cableKeys.has(key)) &&
    evsUnits.every(({ key }) => evsKeys.has(key));
  // The section is collapsed only if the review was complete from the start, so that the last confirmation moves
  // nothing.
  const [wasDone] = useState(isDone);
  const status = isConfirmed ? 'CONFIRMED' : 'AUTO_CREATED_REVIEW_REQUIRED';
  const reasonId = useId();
  const links = { isDisabled: isDisabled || !isConfirmed, reasonId: isConfirmed ? undefined : reasonId };

  return (
    <CollapsibleSection
      open={!wasDone}
      title={
        <span>
          {t('projectImport.partial.popNodes')}
          <small>
            {designation} · {PHYSICAL_TYPES[physicalType]} · {t(`projectImport.partial.popStatus.${status}`)}
          </small>
        </span>
      }
      className="import-auto-pop"
    >
      <p className="soft">{t('projectImport.partial.excelAutoCaution')}</p>
      <PopForm
        node={{ id: nodeId, designation, physicalType, address }}
        isDisabled={isDisabled}
        isNext={!isConfirmed}
        onReview={onReview}
      />
      {!isConfirmed && <small id={reasonId}>{t('planning.confirmFirst')}</small>}
      <ul className="rows import-long-rows">
        {cables.map((cable) => (
          <LinkRow
            key={cable.key}
            name={`${cable.cableDesignation}: ${cable.endALabel} → ${cable.endBLabel}`}
            {...links}
            isConfirmed={cableKeys.has(cable.key)}
            texts={['projectImport.partial.confirmCable', 'projectImport.partial.confirmedCable']}
            onConfirm={() => onReview({ decision: 'CONFIRM_CABLE', nodeId, cableKey: cable.key })}
          />
        ))}
      </ul>
      <CollapsibleSection title={t('projectImport.partial.evsLinks', { count: evsUnits.length })}>
        <ul className="rows import-long-rows">
          {evsUnits.map((evs) => (
            <LinkRow
              key={evs.key}
              name={`EVS ${evs.number}`}
              {...links}
              isConfirmed={evsKeys.has(evs.key)}
              texts={['projectImport.partial.confirmEvs', 'projectImport.partial.confirmedEvs']}
              onConfirm={() => onReview({ decision: 'CONFIRM_EVS', nodeId, evsKey: evs.key })}
            />
          ))}
        </ul>
      </CollapsibleSection>
    </CollapsibleSection>
  );
}

interface LinkRowProps {
  readonly name: string;
  readonly isConfirmed: boolean;
  readonly isDisabled: boolean;
  readonly reasonId: string | undefined;
  /** The button's label before and after the confirmation. */
  readonly texts: readonly [TextKey, TextKey];
  readonly onConfirm: () => void;
}

function LinkRow(props: LinkRowProps) {
  const { name, isConfirmed, isDisabled, reasonId, texts, onConfirm } = props;
  const [offer, done] = texts;
  const { t } = useTexts();
  return (
    <li>
      <span className="grow">{name}</span>
      <RunButton
        disabled={isDisabled || isConfirmed}
        aria-describedby={reasonId}
        aria-label={`${t(isConfirmed ? done : offer)}: ${name}`}
        onClick={onConfirm}
      >
        {t(isConfirmed ? done : offer)}
      </RunButton>
    </li>
  );
}
