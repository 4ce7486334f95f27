// not built yet: asks why an account was deleted.

export interface DeletionSurveyProps {
  readonly isVisible: boolean;
  readonly testID?: string;
  readonly onClose: () => void;
}

export const DeletionSurvey = (_props: DeletionSurveyProps) => null;
