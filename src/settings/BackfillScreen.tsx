/*
 * Lets a permitted account fetch dubbed data for the stored videos and watch the counts. The page
 * asks for two things, a build that isn't production and an account address on the list given to
 * that build, and draws a refusal otherwise. Backfill then owns the run: it hands its own
 * setResult to the job, so that results can be drawn by Report while the job goes on, and
 * afterwards invalidates the database queries so that they are read anew.
 */
import { useState } from 'react';
import { Button, StyleSheet, View } from 'react-native';
import { type UserState, useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { type DubbedBackfillResult, runDubbedStreamsBackfill } from '@/data/dubbing/backfill';
import { queryClient } from '@/data/queries/client';
import { isDatabaseQuery, useDatabase } from '@/data/queries/useDatabaseQuery';
import { client } from '@/data/services/graphql';
import { facts } from '@/platform/facts';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';

/** A developer's page: no production build has it. */
export const isDubbedBackfillAvailable = !facts.facts.isProduction;

/** Given to the build, separated by commas. */
const DUBBED_BACKFILL_ALLOWED_EMAILS: readonly string[] = (process.env.EXPO_PUBLIC_DUBBED_BACKFILL_ALLOWED_EMAILS ?? '')
  .split(',')
  .map((email: string) => email.trim())
  .filter(Boolean);

/**
 * The comparison is exact, so upper and lower case must agree with the list. Blank entries were
 * filtered out of it, so a variable that isn't set admits nobody.
 */
export const canAccessDubbedBackfill = (email: string | null | undefined): boolean =>
  isDubbedBackfillAvailable && Boolean(email) && DUBBED_BACKFILL_ALLOWED_EMAILS.includes(email ?? '');

/** The address of the account; one that was merely typed on the way in is nobody's yet. */
export const accountEmailOf = ({ isAuthenticated, profile, email }: UserState): string | null | undefined =>
  isAuthenticated ? profile?.email || email : undefined;

/**
 * Limits the lines and not the count: with 35 errors the report says 35 and lists the first 20.
 */
const SHOWN_ERRORS = 20;

export function UserDubbedBackfillConnected() {
  // The selector returns a plain string, so other changes in the user store don't render this page
  // again.
  const email = useUserStore(accountEmailOf);
  return (
    <ScreenTemplate.Scroll background testID="UserDubbedBackfill">
      <View style={styles.column}>
        {canAccessDubbedBackfill(email) ? <Backfill /> : <Typography type="body2">Not authorized.</Typography>}
      </View>
    </ScreenTemplate.Scroll>
  );
}

function Backfill() {
  const database = useDatabase();
  const [isRunning, setRunning] = useState(false);
  const [result, setResult] = useState<DubbedBackfillResult>();
  const run = async () => {
    if (!database || isRunning) return;
    setRunning(true);
    // Otherwise the numbers of the last run would stand under the new one until its first result.
    setResult(undefined);
    try {
      // setResult is used twice: the job gets it for results on the way, and the final result is
      // set once the promise resolves.
      setResult(await runDubbedStreamsBackfill(database, client, setResult));
      // The predicate keeps this to queries that read the database, as only their data was changed
      // by the run.
      await queryClient.invalidateQueries({ predicate: isDatabaseQuery });
    } catch (error) {
      // Goes to the tracker and not onto the page; the last result that was set stays in view.
      ErrorTracker.logError('UserDubbedBackfill', error);
    } finally {
      // Runs after a failure as well, so the button can be pressed again.
      setRunning(false);
    }
  };
  // Also the accessibility label, so a screen reader tells the running state too.
  const title = isRunning ? 'Running…' : 'Run backfill';
  return (
    <>
      <Typography type="h3" weight="semibold">
        Dubbed streams backfill
      </Typography>
      <Typography type="body2">
        Fetches dubbed data for every locally-stored video and updates the database. Safe to re-run.
      </Typography>
      <Button
        title={title}
        accessibilityLabel={title}
        disabled={isRunning || !database}
        onPress={() => void run()}
        testID="UserDubbedBackfill_Run"
      />
      {!database && <Typography type="caption">Database not ready yet.</Typography>}
      {result && <Report result={result} />}
    </>
  );
}

function Report({ result }: { readonly result: DubbedBackfillResult }) {
  // Each line starts with a label of its own, so no two are equal and the text can serve as the
  // key.
  const lines = [
    `Batches: ${result.processedBatches}/${result.totalBatches}`,
    `Videos seen: ${result.processed}`,
    `Rows updated: ${result.updated}`,
    `With dubbed audio: ${result.withDubbed}`,
    `Errors: ${result.errors.length}`,
  ];
  return (
    <View>
      {lines.map((line) => (
        <Typography key={line} type="body2">
          {line}
        </Typography>
      ))}
      {result.errors.slice(0, SHOWN_ERRORS).map((error, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: errors are only ever added, and may be the same.
        <Typography key={index} type="caption">{`• ${error}`}</Typography>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: GUTTER_VERTICAL_SMALL, paddingHorizontal: GUTTER_HORIZONTAL, paddingVertical: GUTTER_VERTICAL },
});
