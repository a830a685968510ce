import { useState } from 'react';
import { flushSync } from 'react-dom';
import type { EvsDistribution } from '../../core/contracts/engineeringWorkspace.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useEdits } from '../shared/useEdits.ts';
import { useRowEdits } from '../shared/useRowEdits.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { suggestEvs } from '../wizard/engineeringClient.ts';
import { EditorActions } from './EditorActions.tsx';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps, OpenEditor } from './EditorProps.ts';
import { AddEvs } from './evs/AddEvs.tsx';
import { EvsUnits } from './evs/EvsUnits.tsx';
import {
  buildEvsAction,
  type EvsPlace,
  type EvsWish,
  hasLocalFibers,
  noNewEvs,
  readPlace,
} from './evs/evsForm.ts';
import { TubePlaces } from './evs/TubePlaces.tsx';
import { useEngineeringAction } from './useEngineeringAction.ts';

interface Props extends EditorProps {
  readonly cableId: string;
  readonly onOpenEditor?: OpenEditor;
}

/** Assigns the tubes of a trunk cable to positions of the POP's EVS. */
export function EvsEditor({ cableId, ...props }: Props) {
  const distribution = props.review.workspace.evsByCable.find((known) => known.cableId === cableId);
  return distribution && <OpenDistribution {...props} distribution={distribution} />;
}

interface OpenProps extends Omit<Props, 'cableId'> {
  readonly distribution: EvsDistribution;
}

function OpenDistribution({ distribution, onOpenEditor, ...props }: OpenProps) {
  const { session, review, groupId, onApplied, onClose } = props;
  const { evsUnits } = review.workspace;
  const { cableId, cableDesignation, isPopDefined, rows } = distribution;
  const { t } = useTexts();
  const { correct } = useCorrector();
  const places = useRowEdits<EvsPlace>(`evs:${cableId}`, rows.map(readPlace), ({ hkBd }) => hkBd);
  const newEvs = useEdits(`new-evs:${cableId}`, noNewEvs);
  const [note, setNote] = useState('');

  const work = useEngineeringAction<EvsWish>({
    ...props,
    groupId: (wish) => groupId ?? (wish === 'add' ? undefined : `group:evs:${cableId}`),
    build: (wish) => buildEvsAction(wish, cableId, { places: places.rows, newEvs: newEvs.fields }),
    forgetSent(wish) {
      if (wish === 'assign') places.forgetSent();
      if (wish === 'add') newEvs.forgetSent();
    },
    onApplied(nextSession, nextReview, ...rest) {
      const isAdded = nextReview.workspace.evsUnits.length > evsUnits.length;
      // Discard the input for the new unit first: `onApplied` keeps the editor open if it contains unsaved input.
      if (isAdded) flushSync(newEvs.forgetSent);
      onApplied(nextSession, nextReview, ...rest);
    },
  });

  function edit(hkBd: number, change: Partial<EvsPlace>) {
    work.drop();
    places.edit(hkBd, change);
  }

  function suggest() {
    work.forgetFailure();
    void correct(() => suggestEvs(session.sessionId, cableId), {
      onDone({ assignments, note: suggested }, isLate) {
        // The user may have assigned the tubes by hand since, so a late suggestion is ignored.
        if (isLate) return work.forgetFailure();
        work.drop();
        for (const { hkBd, evsNumber, reserveStatus, ...place } of assignments) {
          const status = reserveStatus && { reserveStatus };
          places.fill(hkBd, { ...place, ...status, evsNumber: String(evsNumber ?? '') });
        }
        setNote(suggested);
      },
      onFailed: work.fail,
    });
  }

  return (
    <EditorFrame
      title={`${t('projectImport.engineering.editors.evsTitle')}: ${cableDesignation}`}
      notes={
        !isPopDefined && (
          <div role="status" className="work-warning import-pop-first">
            <p>{t('projectImport.engineering.editors.evsNeedsPopFirst')}</p>
            {onOpenEditor && (
              <button type="button" className="primary" onClick={() => onOpenEditor('POP_EDITOR')}>
                {t('projectImport.engineering.actions.definePop')}
              </button>
            )}
          </div>
        )
      }
      errorText={work.errorText}
      onClose={onClose}
    >
      <DistributionFacts distribution={distribution} />
      <div className="import-evs-columns">
        <EvsUnits units={evsUnits} isAdding={newEvs.fields.evsNumber !== noNewEvs.evsNumber}>
          <AddEvs
            fields={newEvs.fields}
            onEdit={newEvs.edit}
            isDisabled={!work.canSend || !isPopDefined}
            onAdd={() => void work.saveAtOnce('add', true)}
          />
        </EvsUnits>
        <div className="import-evs-distribution">
          <TubePlaces
            rows={rows}
            evsUnits={evsUnits}
            places={places.rows}
            note={note}
            isDisabled={!work.canSend}
            isNext={isPopDefined && !work.impact}
            onEdit={edit}
            onNormalize={() => void work.check('normalize')}
            onSuggest={suggest}
          />
          <EditorActions
            work={work}
            missing={isPopDefined ? undefined : t('projectImport.engineering.editors.evsNeedsPopFirst')}
            isSecond={!isPopDefined || hasLocalFibers(rows)}
            keepsInput={work.heldWish === 'normalize'}
            onCheck={() => void work.check('assign')}
            onCancel={onClose}
          />
        </div>
      </div>
    </EditorFrame>
  );
}

function DistributionFacts({ distribution }: { readonly distribution: EvsDistribution }) {
  const { t } = useTexts();
  const {
    rezizCount,
    tubeCount,
    fromLabel,
    toLabel,
    originalEvsValue,
    neededEvsCount: needed,
  } = distribution;
  return (
    <div className="soft">
      <p>
        <b>{rezizCount}F</b> ({tubeCount} HK-Bd) · {fromLabel || '—'} → {toLabel || '—'} ·{' '}
        {t('projectImport.engineering.fields.originalValue')}: <b>{originalEvsValue}</b>
      </p>
      <p>
        <small>{t('projectImport.engineering.editors.evsPhysicsRule', { needed })}</small>
      </p>
    </div>
  );
}
