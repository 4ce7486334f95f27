import { expect, it } from 'vitest';
import { mapLegacyMotopicatorToSupertopic, parseLegacyMotopicator, updateTopics } from '@/account/flows/topics';
import { getNextOnboardingRoute, resolveOnboardWorkflow } from './onboarding';

it.each([
  ['ACCOUNT-LAST', ['TopicsScreen', 'HomeScreen', 'SignInScreen', 'HomeScreen'], false],
  ['', ['TopicsScreen', 'HomeScreen', 'SignInScreen', 'HomeScreen'], false],
  ['ACCOUNT-FIRST-OPTIONAL', ['SignInScreen', 'TopicsScreen', 'HomeScreen', 'HomeScreen'], false],
  ['EARLIER-AUTH-REQUIRED', ['SignInScreen', 'TopicsScreen', 'HomeScreen', 'HomeScreen'], true],
])('the experiment value "%s" orders the first screens', (value, routes, isRequired) => {
  const { variant, signInRequired } = resolveOnboardWorkflow(value);
  const next = (step: string, isAuthenticated = false) => getNextOnboardingRoute(step, variant, { isAuthenticated });
  expect([next('welcome'), next('signIn'), next('topics'), next('topics', true)]).toEqual(routes);
  expect(signInRequired).toBe(isRequired);
  expect(getNextOnboardingRoute('welcome', null)).toBe('SignInScreen');
});

it('turns old numbers and names into topics', () => {
  const names = [232, 'topics_humanity', 'supertopic_health', 9999].map(parseLegacyMotopicator);
  expect(mapLegacyMotopicatorToSupertopic(names)).toEqual([
    'supertopic_society_and_culture',
    'supertopic_health',
    undefined,
  ]);
  const variables = updateTopics(['supertopic_health', 'supertopic_science']);
  expect(variables).toMatchObject({ supertopics: 'supertopic_health,supertopic_science', supertopic_nature: false });
  expect(Object.values(variables).filter((value) => value === true)).toHaveLength(2);
});
