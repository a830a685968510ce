import { Search } from 'lucide-react';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import {
  chooseFrom,
  chooseMode,
  choosePreset,
  isInverted,
  type PeriodChoice,
  presets,
} from './periodChoice.ts';
import { ReportExport } from './ReportExport.tsx';

interface Props {
  readonly projectId: string;
  readonly choice: PeriodChoice;
  readonly onChoice: (choice: PeriodChoice) => void;
  /** Called when the user selects a preset, whose report is shown immediately. */
  readonly onPreset: (choice: PeriodChoice) => void;
  readonly onShow: () => void;
  readonly isFetching: boolean;
}

/** The period of the report, and the buttons to show and export the report. */
export function PeriodControls(props: Props) {
  const { projectId, choice, onChoice, onPreset, onShow, isFetching } = props;
  const { t } = useTexts();
  const { mode, from, to } = choice;
  const isWrong = isInverted(choice);
  const canAsk = from !== '' && !isWrong;
  return (
    <form
      className="panel period-controls"
      aria-label={t('periodReport.filterTitle')}
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        onShow();
      }}
    >
      <div className="period-presets">
        {presets.map((preset) => (
          <button key={preset} type="button" onClick={() => onPreset(choosePreset(preset))}>
            {t(`periodReport.presets.${preset}`)}
          </button>
        ))}
      </div>
      <div className="period-dates">
        <ChoiceButtons
          label={t('periodReport.modeLabel')}
          items={[
            { value: 'single', label: t('periodReport.modeSingle') },
            { value: 'range', label: t('periodReport.modeRange') },
          ]}
          value={mode}
          onChange={(next) => onChoice(chooseMode(choice, next))}
        />
        <TextField
          type="date"
          label={t(mode === 'single' ? 'periodReport.dateLabel' : 'periodReport.dateFromLabel')}
          value={from}
          aria-invalid={isWrong}
          onChange={({ target }) => onChoice(chooseFrom(choice, target.value))}
        />
        {mode === 'range' && (
          <TextField
            type="date"
            label={t('periodReport.dateToLabel')}
            value={to}
            min={from}
            aria-invalid={isWrong}
            onChange={({ target }) => onChoice({ ...choice, to: target.value })}
          />
        )}
      </div>
      {isWrong && <p role="alert">{t('periodReport.invalidRange')}</p>}
      <div className="actions period-actions">
        <RunButton type="submit" className="primary" isRunning={isFetching} disabled={!canAsk}>
          <Search size={20} aria-hidden />
          {t('periodReport.showReport')}
        </RunButton>
        <ReportExport projectId={projectId} period={choice} canAsk={canAsk} />
      </div>
    </form>
  );
}
