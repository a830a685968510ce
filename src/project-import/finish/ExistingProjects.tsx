/*
 * Shows what the diff says about existing projects and, if it forbids applying, offers a separate
 * project with its own name. The status line, the reasons, the matches and the choice are drawn
 * independently: canApply alone decides on the choice, even if no match is listed. The tick and
 * the name are kept by the caller, and ValidationStep judges whether they suffice.
 */
import type { ImportDiff } from '../../core/contracts/projectImports.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { StatusLine } from './StatusLine.tsx';

interface Props {
  /**
   * The blocking reasons are shown as bare codes and also serve as React keys, so they must differ
   * from one another.
   */
  readonly diff: ImportDiff;
  /** Whether the import has been approved, so that the choice can't be changed any more. */
  readonly isLocked: boolean;
  /**
   * The name field appears only while this is true and the diff forbids applying.
   */
  readonly isChosen: boolean;
  readonly onChoose: (chosen: boolean) => void;
  /**
   * Unticking the box removes the field but doesn't itself clear this text, because the caller
   * holds it.
   */
  readonly name: string;
  readonly onNameChange: (name: string) => void;
}

/** Lists the existing projects that match the import. If there are any, it can only become a separate project. */
export function ExistingProjects({ diff, isLocked, isChosen, onChoose, name, onNameChange }: Props) {
  const { t } = useTexts();
  // The status line follows canApply only, so it keeps reporting the existing project after a
  // valid separate name has been entered.
  const { canApply, blockingReasons, matchedProjects } = diff;
  return (
    <section className="panel">
      <h2>{t('projectImport.validation.diffHeading')}</h2>
      <StatusLine
        isGood={canApply}
        text={t(`projectImport.validation.${canApply ? 'diffNewProject' : 'diffExistingBlocked'}`)}
      />
      {blockingReasons.length > 0 && (
        <div>
          <h3>{t('projectImport.validation.blockingReasons')}</h3>
          <ul className="import-reasons">
            {blockingReasons.map((reason) => (
              <li key={reason}>
                <code>{reason}</code>
              </li>
            ))}
          </ul>
        </div>
      )}
      {matchedProjects.length > 0 && (
        <div>
          <h3>{t('projectImport.validation.matchedProjects')}</h3>
          <ul className="rows">
            {matchedProjects.map(({ projectId, name: title, locality, existingCounts: counts }) => (
              <li key={projectId}>
                <span className="grow">
                  <b>{title}</b> · {locality}
                  <br />
                  <small>
                    KVz: {counts.kvzs} · Muffe: {counts.muffes} · PoP: {counts.pops} ·{' '}
                    {t('projectImport.preview.metrics.cables')}: {counts.cables}
                  </small>
                </span>
              </li>
            ))}
          </ul>
        </div>
      )}
      {!canApply && (
        <>
          <label>
            <input
              type="checkbox"
              checked={isChosen}
              disabled={isLocked}
              onChange={({ target }) => onChoose(target.checked)}
            />
            {t('projectImport.validation.allowSeparateCopyLabel')}
          </label>
          {isChosen && (
            <TextField
              label={t('projectImport.validation.separateProjectNameLabel')}
              placeholder={t('projectImport.validation.separateProjectNameExample')}
              maxLength={200}
              disabled={isLocked}
              value={name}
              onChange={({ target }) => onNameChange(target.value)}
            />
          )}
        </>
      )}
    </section>
  );
}
