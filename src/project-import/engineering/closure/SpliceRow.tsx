import { Pencil, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import type { EngineeringCable } from '../../../core/contracts/engineeringWorkspace.ts';
import type { SpliceSide } from '../../../core/display/nameTube.ts';
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { CableSelect } from '../../shared/CableSelect.tsx';
import { SPLICE_TYPES, type SpliceFields, tubeLimits } from './describeSplices.ts';
import { nameTubeOf } from './nameTubeOf.ts';

interface Props {
  readonly splice: SpliceFields;
  /** Counted from 1. */
  readonly position: number;
  /** Errors in the splice as it is stored. */
  readonly mistakes: readonly string[] | undefined;
  readonly cables: readonly EngineeringCable[];
  /** The cables that the user can choose. */
  readonly connected: readonly EngineeringCable[];
  readonly onChange: (typed: Partial<SpliceFields>) => void;
}

const typeTexts = { TRANSIT: 'transit', SPLICE: 'splice', RESERVE: 'reserve' } as const;

/** Shows a splice with a checkbox to select it for confirmation, and with fields to correct it. */
export function SpliceRow({ splice, position, mistakes = [], cables, connected, onChange }: Props) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(false);
  const { spliceType, isConfirmed, incomingCableId, incomingHkBd, outgoingCableId, outgoingBd } = splice;
  const isReserve = spliceType === 'RESERVE';
  const outgoingWord = spliceType === 'TRANSIT' ? 'HK-Bd' : 'Bd';
  const choices = connected.map(({ id, designation, cableColor, rezizCount }) => ({
    id,
    label: `${designation} (${cableColor || `${rezizCount}F`})`,
  }));
  const cableOf = (cableId: string) => cables.find(({ id }) => id === cableId);
  const nameOf = (cableId: string) => cableOf(cableId)?.designation;
  const describeEnd = (cableId: string, tube: string, side: SpliceSide) =>
    // Non-breaking spaces, so that a narrow line breaks only between the two ends.
    `${nameOf(cableId) ?? '—'} · ${nameTubeOf(cableOf(cableId), tube, side)}`.replaceAll(' ', '\u00a0');
  const incoming = describeEnd(incomingCableId, incomingHkBd, 'source');
  const outgoing = describeEnd(outgoingCableId, outgoingBd, 'target');
  // A reserve has one tube, or both tubes of a former splice.
  const kept = [incomingCableId && incoming, outgoingCableId && outgoing].filter(Boolean).join(', ') || '—';
  return (
    <li className="import-splice">
      <label className="check">
        <input
          type="checkbox"
          checked={splice.isSelected}
          onChange={({ target }) => onChange({ isSelected: target.checked })}
        />
        <span>
          #{position} · {isReserve ? kept : `${incoming} → ${outgoing}`}
          <small>
            {t(`projectImport.engineering.fields.${typeTexts[spliceType]}`)}
            {isConfirmed ? ' · ' : ' '}
            {isConfirmed ? (
              t('projectImport.engineering.status.confirmed')
            ) : (
              <span className="badge pending">{t('projectImport.engineering.status.reviewRequired')}</span>
            )}
          </small>
        </span>
      </label>
      <button
        type="button"
        className="icon"
        aria-expanded={isOpen}
        aria-label={`${t('projectImport.engineering.actions.fix')} #${position}`}
        onClick={() => setOpen(!isOpen)}
      >
        <Pencil size={20} aria-hidden />
      </button>
      {mistakes.map((mistake) => (
        <p key={mistake} className="import-splice-mistake">
          <TriangleAlert size={16} aria-hidden /> {mistake}
        </p>
      ))}
      {isOpen && (
        <div className="import-splice-fields">
          <label>
            {t('projectImport.engineering.fields.mode')}
            <select
              value={spliceType}
              onChange={({ target }) =>
                onChange({ spliceType: SPLICE_TYPES.find((type) => type === target.value) ?? spliceType })
              }
            >
              {SPLICE_TYPES.map((type) => (
                <option key={type} value={type}>
                  {t(`projectImport.engineering.fields.${typeTexts[type]}`)}
                </option>
              ))}
            </select>
          </label>
          {!isReserve && (
            <>
              <CableSelect
                label={t('projectImport.engineering.fields.incomingCable')}
                value={incomingCableId}
                cables={choices}
                otherLabel={nameOf(incomingCableId)}
                onChange={(id) => onChange({ incomingCableId: id })}
              />
              <DecimalField
                label="HK-Bd"
                limits={tubeLimits}
                value={incomingHkBd}
                onChange={(typed) => onChange({ incomingHkBd: typed })}
              />
            </>
          )}
          <CableSelect
            label={t('projectImport.engineering.fields.outgoingCable')}
            value={outgoingCableId}
            cables={choices}
            otherLabel={nameOf(outgoingCableId)}
            onChange={(id) => onChange({ outgoingCableId: id })}
          />
          <DecimalField
            label={outgoingWord}
            limits={tubeLimits}
            value={outgoingBd}
            onChange={(typed) => onChange({ outgoingBd: typed })}
          />
        </div>
      )}
    </li>
  );
}
