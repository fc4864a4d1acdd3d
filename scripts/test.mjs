// npm test: sets up what is missing, then type check, lint and every test.
import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { needChromium } from './chromium.mjs'
import { build, installPackages, needNode, run, tool } from './setup.mjs'

/** Runs the tests on this terminal and counts them. */
async function runTests() {
  // The process id in the name keeps two runs at the same time from reading each other's report.
  const report = join(tmpdir(), `valdro-tests-${process.pid}.json`)
  const given = ['node_modules/vitest/vitest.mjs', 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${report}`, ...process.argv.slice(2)]
  const code = await new Promise(resolve => spawn(process.execPath, given, { stdio: 'inherit' }).on('close', resolve))
  // Without a report the counts stay at zero, and the exit code alone tells of the failure.
  const counted = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : undefined
  rmSync(report, { force: true })
  const passed = counted?.numPassedTests ?? 0
  // A file that can't be loaded holds no test that could fail.
  const broken = counted?.testResults.filter(file => file.status === 'failed' && !file.assertionResults.length).length ?? 0
  const failed = (counted?.numFailedTests ?? 0) + broken
  // When the run failed but no failure was counted, this says 1, so that the summary doesn't end
  // with "0 failed" after a failed run.
  return { ok: code === 0, passed, failed: failed || Number(code !== 0) }
}

await run(async () => {
  needNode()
  await installPackages()
  await needChromium()

  // Both checks start here, side by side; the loop below only waits for them and prints them in a
  // fixed order.
  const checks = { 'Type check': tool('vue-tsc/bin/vue-tsc.js', '--noEmit'), 'Lint': tool('eslint/bin/eslint.js', '.') }
  // Builds while the checks run. An error is turned into a value, because a rejection that nobody
  // awaits yet would end the process.
  const built = build().then(() => undefined, error => error)
  const wrong = []
  for (const [name, check] of Object.entries(checks)) {
    const { ok, output } = await check
    console.log(`${name}: ${ok ? 'fine' : `\n${output}`}`)
    if (!ok) wrong.push(name)
  }
  // Thrown only now, so that the reports of both checks are already printed.
  const trouble = await built
  if (trouble) throw trouble

  const { ok, passed, failed } = await runTests()
  if (wrong.length) console.log(`${wrong.join(' and ')} found faults; they stand above the tests.\n`)
  console.log(`${passed} passed, ${failed} failed`)
  // Faults in the checks don't keep the tests from running, but the command still fails.
  if (!ok || wrong.length) process.exitCode = 1
})
