import { Trash2, TriangleAlert } from 'lucide-react';
import { Link } from 'react-router';
import type { DrumStatus } from '../../core/contracts/enumerations.ts';
import type { CableDrum, DrumUsage } from '../../core/contracts/materials.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { isAboutReplacedCable, nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { levelOfDrum, usedShare } from './drumStock.ts';

interface Props {
  readonly drum: CableDrum;
  readonly isAdmin: boolean;
  readonly isChanging: boolean;
  readonly onStatus: (status: DrumStatus) => void;
  readonly onRemove: () => void;
}

export function DrumCard({ drum, isAdmin, isChanging, onStatus, onRemove }: Props) {
  const { t } = useTexts();
  const { status, supplier, note, usages } = drum;
  const about = [supplier, note].filter(Boolean).join(' · ');

  return (
    <div className={`panel stock-drum stock-${levelOfDrum(drum)}`}>
      <DrumHead drum={drum} remaining={formatMetres(drum.remainingMeters)} />
      <div className="stock-about">
        <div>
          <p className="stock-lengths">
            <span>
              {t('materials.initialLabel')}: <b>{formatMetres(drum.initialMeters)}</b>
            </span>
            <span>
              {t('materials.usedLabel')}: <b>{formatMetres(drum.usedMeters)}</b>
            </span>
          </p>
          {about && <p className="soft">{about}</p>}
        </div>
        <div className="actions">
          {status === 'ACTIVE' && (
            <RunButton disabled={isChanging} onClick={() => onStatus('EMPTY')}>
              {t('materials.markEmpty')}
            </RunButton>
          )}
          {(status === 'EMPTY' || status === 'RETURNED') && (
            <RunButton disabled={isChanging} onClick={() => onStatus('ACTIVE')}>
              {t('materials.markActive')}
            </RunButton>
          )}
          {isAdmin && (status === 'ACTIVE' || status === 'EMPTY') && (
            <RunButton disabled={isChanging} onClick={() => onStatus('RETURNED')}>
              {t('materials.markReturned')}
            </RunButton>
          )}
          {isChanging && <SavingNote />}
        </div>
        {isAdmin && <IconButton icon={Trash2} label={t('delete')} onPress={onRemove} />}
      </div>
      <CollapsibleSection title={t('materials.usagesSummary', { count: usages.length })} onDemand>
        {usages.length === 0 ? (
          <p>{t('materials.noUsages')}</p>
        ) : (
          <ul className="rows stock-usages">
            {usages.map((usage, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: replaced cables share an id with their successors
              <UsageRow key={place} usage={usage} />
            ))}
          </ul>
        )}
      </CollapsibleSection>
    </div>
  );
}

function DrumHead({ drum, remaining }: { readonly drum: CableDrum; readonly remaining: string }) {
  const { t } = useTexts();
  const level = levelOfDrum(drum);
  return (
    <div className="stock-head">
      <b>{drum.drumNumber}</b>
      <span className="stock-metres">
        {t('materials.remainingLabel')}: <b>{remaining}</b>
      </span>
      <span className="stock-badges">
        <span className="badge">{drum.rezizCount}F</span>
        <span className="badge">{t(`materials.status.${drum.status}`)}</span>
        {level !== 'normal' && (
          <span className={`badge ${level === 'low' ? 'pending' : 'blocked'}`}>
            <TriangleAlert size={16} aria-hidden />
            {t(level === 'low' ? 'materials.lowStock' : 'materials.overdrawn')}
          </span>
        )}
      </span>
      <ProgressBar label={t('materials.usedLabel')} value={usedShare(drum)} />
    </div>
  );
}

function UsageRow({ usage }: { readonly usage: DrumUsage }) {
  const { t, locale } = useTexts();
  const { projectId, projectName, cableId, cableName, markerA, markerB, meters, inFilteredProject } = usage;
  const isMeasured = markerA !== null && markerB !== null;
  const cables = useProjectCables(projectId);
  const cable = { id: cableId, label: cableName };
  return (
    <li className={inFilteredProject ? 'stock-own' : undefined}>
      <div className="grow">
        <Link to={`/projects/${projectId}/cables/${cableId}`}>
          {isAboutReplacedCable(cable, cables)
            ? cleanLabel(cableName, t('reziz.physicalCable'))
            : nameMentionedCableBesideEnds(cable, cables)}
        </Link>{' '}
        · {projectName}
        <p className="soft">
          {isMeasured
            ? `${formatReading(markerA, locale)} — ${formatReading(markerB, locale)} (${formatMetres(meters)})`
            : t('materials.markersPending')}
        </p>
      </div>
    </li>
  );
}
